"""Prints the bearing of the Kaaba and its distance in metres for each "latitude,longitude" argument.

It works with vectors in space, so it shares no formula with the app, only the sphere.
"""

import sys
from math import atan2, cos, degrees, hypot, pi, radians, sin

RADIUS = 1852 * 60 * 180 / pi
KAABA = radians(21.4225), radians(39.8261)

for argument in sys.argv[1:]:
    latitude, longitude = (radians(float(number)) for number in argument.split(","))
    there, across = KAABA[0], KAABA[1] - longitude
    x, y, z = cos(there) * cos(across), cos(there) * sin(across), sin(there)
    # Its direction for someone who stands at the place.
    east, north, up = y, z * cos(latitude) - x * sin(latitude), x * cos(latitude) + z * sin(latitude)
    print(degrees(atan2(east, north)), RADIUS * atan2(hypot(east, north), up))
