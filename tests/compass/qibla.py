"""Prints the bearing and the distance in metres for each "latitude,longitude" argument.

It works with vectors in space, so it shares no formula with the app, only the two reference points and the sphere.
"""

import sys
from math import atan2, cos, degrees, hypot, pi, radians, sin

RADIUS = 1852 * 60 * 180 / pi


def seen_from(latitude, longitude, target_latitude, target_longitude):
    """The target's east, north and up components for someone who stands at the first place."""
    here, there, across = radians(latitude), radians(target_latitude), radians(target_longitude - longitude)
    x, y, z = cos(there) * cos(across), cos(there) * sin(across), sin(there)
    return y, z * cos(here) - x * sin(here), x * cos(here) + z * sin(here)


for argument in sys.argv[1:]:
    place = [float(number) for number in argument.split(",")]
    east, north, _ = seen_from(*place, 21.4, 39.8)
    bearing = degrees(atan2(east, north))
    east, north, up = seen_from(*place, 21.4225, 39.8261)
    print(round(bearing), RADIUS * atan2(hypot(east, north), up))
