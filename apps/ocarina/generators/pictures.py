"""Draws Sorvinta's pictures. Those of the main form are only white and shade, since the player picks its colours."""

import sys
from pathlib import Path

from svg import around, gear, render

CLAY, HOLE, NIGHT = "#E2646F", "#FFC230", "#2A1A22"
# How dark the ground is on which white signs are seen, even over white clay.
SHADE = 0.4

# A pendant ocarina with its mouthpiece towards the microphone, in the 720 by 930 of the main form's label.
BODY = ("M360 30 C560 30 690 200 690 420 C690 600 560 720 452 790 C426 808 420 850 414 880 "
        "Q408 908 360 908 Q312 908 306 880 C300 850 294 808 268 790 C160 720 30 600 30 420 C30 200 160 30 360 30 Z")
HOLES = [(230, 280), (490, 280), (230, 540), (490, 540)]
HOLE_RADIUS = 80
# A covered hole swells to fill its recess.
RECESS_RADIUS = 104

# The covered holes, counted like the table in SorvintaForm.cpp, from the lowest note up.
FINGERINGS = [("G₃", 10), ("A₃", 9), ("B₃", 11), ("C", 15), ("C♯", 1), ("D", 13), ("D♯", 3), ("E", 7),
              ("F", 5), ("F♯", 14), ("G", 12), ("G♯", 6), ("A", 4), ("A♯", 8), ("B", 2), ("C₅", 0)]


def circles(radius, style):
    return "".join(f'<circle cx="{x}" cy="{y}" r="{radius}" {style}/>' for x, y in HOLES)


def glaze():
    """What makes a flat colour look like the body of the instrument."""
    petal = '<ellipse cy="-24" rx="7" ry="15"/>'
    return f'''
        <radialGradient id="light" cx="0.38" cy="0.25" r="0.8">
            <stop offset="0" stop-color="#fff" stop-opacity="0.45"/>
            <stop offset="0.6" stop-color="#fff" stop-opacity="0.12"/>
            <stop offset="1" stop-color="#fff" stop-opacity="0"/>
        </radialGradient>
        <linearGradient id="rim" x2="0" y2="1">
            <stop offset="0" stop-color="#000" stop-opacity="0.35"/>
            <stop offset="1" stop-color="#fff" stop-opacity="0.55"/>
        </linearGradient>
        <filter id="soft"><feGaussianBlur stdDeviation="9"/></filter>
        <mask id="outside"><rect width="720" height="930" fill="#fff"/><path d="{BODY}"/></mask>
        <mask id="clay"><path d="{BODY}" fill="#fff"/>{circles(RECESS_RADIUS, "")}</mask>
        <g mask="url(#outside)"><path d="{BODY}" opacity="0.4" filter="url(#soft)" transform="translate(0 5)"/></g>
        <g mask="url(#clay)">
            <path d="{BODY}" fill="url(#light)"/>
            <path d="{BODY}" fill="none" stroke="#fff" stroke-opacity="0.45" stroke-width="8"/>
        </g>
        {circles(RECESS_RADIUS, 'fill="none" stroke="url(#rim)" stroke-width="6"')}
        <g fill="#fff" opacity="0.6">{around(360, 410, 8, petal)}</g>
        <g fill="none" stroke="#fff" stroke-opacity="0.5" stroke-width="5">
            <path d="M260 120 Q360 70 460 120"/><path d="M300 140 Q360 112 420 140"/>
            <path d="M270 700 Q360 745 450 700"/>
        </g>
        <rect x="332" y="775" width="56" height="26" rx="13" opacity="0.45"/>
        <rect x="334" y="884" width="52" height="9" rx="4" opacity="0.45"/>'''


def intro():
    return f'''
        <radialGradient id="glow" cy="0.38" r="0.7">
            <stop offset="0" stop-color="#6B3346"/><stop offset="1" stop-color="{NIGHT}"/>
        </radialGradient>
        <rect width="720" height="1280" fill="url(#glow)"/>
        <g transform="translate(144 220) scale(0.6)">
            <path d="{BODY}" fill="{CLAY}"/>{circles(HOLE_RADIUS, f'fill="{HOLE}"')}{glaze()}
        </g>
        <g fill="{HOLE}">
            <text x="600" y="270" font-size="84">♪</text><text x="110" y="700" font-size="64" opacity="0.7">♫</text>
        </g>
        <text x="360" y="940" font-size="96" font-weight="bold" fill="#fff">Sorvinta</text>
        <text x="360" y="1010" font-size="32" fill="#D9C2CB">The ocarina in your pocket</text>'''


def fingering_chart():
    cells = []
    for place, (name, covered) in enumerate(FINGERINGS):
        holes = "".join(f'<circle cx="{47 + 38 * (hole % 2)}" cy="{27 + 36 * (hole // 2)}" r="13" stroke="{HOLE}" '
                        f'stroke-width="3" fill="{HOLE if covered >> hole & 1 else "none"}"/>' for hole in range(4))
        cells.append(f'<g transform="translate({4 + 140 * (place % 4)} {4 + 140 * (place // 4)})">'
                     f'<rect width="132" height="132" rx="18" fill="{NIGHT}"/>{holes}'
                     f'<text x="66" y="115" font-size="28" font-weight="bold" fill="#fff">{name}</text></g>')
    return "".join(cells)


def menu_sign(progress):
    """Three bars that fold into a cross as `progress` goes from 0 to 1."""
    def bar(offset, turn, opacity):
        return f'<path d="M-22 0 H22" transform="translate(48 {48 + offset}) rotate({turn})" opacity="{opacity}"/>'

    gap = 15 * (1 - progress)
    bars = bar(-gap, 45 * progress, 1) + bar(0, 0, 1 - progress) + bar(gap, -45 * progress, 1)
    return f'<g stroke="#fff" stroke-width="7">{bars}</g>'


def render_button(folder, name, sign):
    for suffix, shade in (("", SHADE), ("p", 0.6)):
        render(folder / f"{name}{suffix}.png", 96, 96, f'<circle cx="48" cy="48" r="46" opacity="{shade}"/>{sign}')


def volume_bars(level):
    def bar(index):
        height = 16 + 2 * index
        style = 'fill="#fff"' if index < level else 'opacity="0.22"'
        return f'<rect x="{26 + 25 * index}" y="{32 - height / 2}" width="16" height="{height}" rx="8" {style}/>'

    return f'<rect width="420" height="64" rx="32" opacity="{SHADE}"/>' + "".join(bar(index) for index in range(15))


MICROPHONE = f'''
    <circle cx="32" cy="32" r="32" opacity="{SHADE}"/>
    <rect x="22" y="4" width="20" height="36" rx="10" fill="#fff"/>
    <path d="M13 28 A19 19 0 0 0 51 28 M32 48 V58 M22 59 H42" fill="none" stroke="#fff" stroke-width="5"/>'''

BLOW_HINT = f'''
    <rect width="500" height="72" rx="36" opacity="{SHADE}"/>
    <path d="M30 28 H58 A8 8 0 1 0 51 17 M26 38 H70 M32 48 H54 A7 7 0 1 1 48 58"
          fill="none" stroke="#fff" stroke-width="4"/>
    <text x="280" y="46" font-size="28" fill="#fff">Blow into the microphone</text>'''


def main(folder):
    render(folder / "intro01.png", 720, 1280, intro())
    render(folder / "body.png", 720, 930, glaze())
    render(folder / "fingerings.png", 560, 560, fingering_chart())
    render(folder / "blow_hint.png", 500, 72, BLOW_HINT)
    render(folder / "icon_volume.png", 64, 64, MICROPHONE)
    for level in range(16):
        render(folder / f"volume_{level}.png", 420, 64, volume_bars(level))
    for frame in range(1, 5):
        render_button(folder, f"icon_memu_{frame}", menu_sign((frame - 1) / 3))
    render_button(folder, "icon_help", '<text x="48" y="68" font-size="56" font-weight="bold" fill="#fff">?</text>')
    render_button(folder, "icon_setup", gear(48, 48, 27, "#fff"))


if __name__ == "__main__":
    main(Path(sys.argv[1]) / "res")
