"""Draws the pictures of the theme "Vesk", for a screen that is 480 units wide."""

import sys
from pathlib import Path

from svg import around, gear, render

DENSITY = 1.5
BRASS, IVORY, STEEL, RED, GREEN = "#F2C14E", "#F3EFE4", "#8FA3C4", "#FF4D4D", "#2ECC71"
# Where Vesk.css puts the rose's centre.
CENTRE_X, CENTRE_Y = 240, 386
ROSE_RADIUS = 204


def background():
    return f'''
        <radialGradient id="sky" cy="0.45" r="0.65">
            <stop offset="0" stop-color="#22365C"/><stop offset="1" stop-color="#0B1220"/>
        </radialGradient>
        <linearGradient id="bezel" x2="1" y2="1">
            <stop offset="0" stop-color="#FBE39A"/><stop offset="0.5" stop-color="#B9852A"/>
            <stop offset="1" stop-color="#EBC262"/>
        </linearGradient>
        <filter id="soft"><feGaussianBlur stdDeviation="7"/></filter>
        <rect width="480" height="854" fill="url(#sky)"/>
        <g transform="translate({CENTRE_X} {CENTRE_Y})">
            <circle cy="7" r="{ROSE_RADIUS + 16}" opacity="0.6" filter="url(#soft)"/>
            <circle r="{ROSE_RADIUS + 8}" fill="#0D1628" stroke="url(#bezel)" stroke-width="11"/>
        </g>'''


def rose():
    def ticks(count, length, width, color):
        return around(0, 0, count, f'<path d="M0 -198 v{length}" stroke="{color}" stroke-width="{width}"/>')

    def rays(length, width, light, dark):
        return around(0, 0, 4, f'<path d="M0 0 L{-width} {-width} L0 {-length} Z" fill="{light}"/>'
                               f'<path d="M0 0 L{width} {-width} L0 {-length} Z" fill="{dark}"/>')

    def label(degrees, text, distance, style):
        return f'<text y="{-distance}" transform="rotate({degrees})" {style}>{text}</text>'

    numbers = [label(degrees, degrees, 161, f'font-size="15" fill="{STEEL}"') for degrees in range(0, 360, 30)]
    cardinals = [label(90 * i, letter, 118, f'font-size="38" font-weight="bold" fill="{RED if i == 0 else IVORY}"')
                 for i, letter in enumerate("NESW")]
    between = [label(45 + 90 * i, letters, 122, f'font-size="18" fill="{BRASS}"')
               for i, letters in enumerate(["NE", "SE", "SW", "NW"])]
    return f'''
        <g transform="translate({ROSE_RADIUS} {ROSE_RADIUS})">
            {ticks(180, 7, 1, STEEL)}{ticks(36, 13, 1.5, IVORY)}{ticks(12, 18, 3, BRASS)}
            {"".join(numbers + cardinals + between)}
            <circle r="106" fill="none" stroke="#2B3D60" stroke-width="1.5"/>
            <circle r="62" fill="none" stroke="#2B3D60" stroke-width="1.5"/>
            <g transform="rotate(45)">{rays(78, 14, "#5A6F96", "#34476C")}</g>
            {rays(106, 19, "#F6D581", "#A9782A")}
        </g>'''


# Fixed: a mark on the bezel for where the phone points, and the hub, which lies 24 units above the picture's foot.
NEEDLE = f'''
    <path d="M20 56 L5 16 H35 Z" fill="{RED}" stroke="#0B1220" stroke-width="2"/>
    <circle cx="20" cy="226" r="12" fill="#0D1628" stroke="{BRASS}" stroke-width="4"/>'''

# Its foot is the rose's centre.
QIBLA_ARROW = f'''
    <path d="M24 4 L44 50 L29 43 V168 Q24 174 19 168 V43 L4 50 Z" fill="{GREEN}" stroke="#0B1220" stroke-width="2"/>'''

KAABA = f'''
    <path d="M32 15 L48 22 V42 L32 50 L16 42 V22 Z M16 22 L32 29 L48 22 M32 29 V50"
          fill="#0B1220" stroke="{IVORY}" stroke-width="2"/>
    <path d="M17 29 L32 36 L47 29" fill="none" stroke="{BRASS}" stroke-width="3"/>'''


def main(folder):
    def picture(name, width, height, drawing):
        render(folder / f"{name}@{DENSITY}x.png", width, height, drawing, DENSITY)

    picture("background", 480, 854, background())
    picture("rose", 2 * ROSE_RADIUS, 2 * ROSE_RADIUS, rose())
    picture("needle", 40, 250, NEEDLE)
    picture("qibla", 48, 186, QIBLA_ARROW)
    for name, sign in (("qibla_button", KAABA), ("settings_button", gear(32, 32, 17, IVORY))):
        for suffix, fill in (("", "#22324F"), ("_pushed", "#44597F")):
            disc = f'<circle cx="32" cy="32" r="30" fill="{fill}" stroke="#44597F" stroke-width="1.5"/>'
            picture(name + suffix, 64, 64, disc + sign)


if __name__ == "__main__":
    main(Path(sys.argv[1]) / "data" / "Themes" / "Vesk")
