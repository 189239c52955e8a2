"""Turns SVG drawings into the PNG files of the apps."""

import subprocess
from pathlib import Path


def render(path: Path, width: int, height: int, drawing: str, density: float = 1):
    """Writes `drawing`, the elements of an SVG document of that size, with `density` pixels to the unit."""
    document = (f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}" '
                f'font-family="DejaVu Sans" text-anchor="middle" stroke-linecap="round" stroke-linejoin="round">'
                f'{drawing}</svg>')
    path.parent.mkdir(parents=True, exist_ok=True)
    subprocess.run(["rsvg-convert", "--zoom", str(density), "--output", path], input=document.encode(), check=True)


def around(x: float, y: float, count: int, drawing: str) -> str:
    """`count` copies of `drawing`, turned evenly about the point that its origin is moved to."""
    copies = "".join(f'<g transform="rotate({360 * i / count})">{drawing}</g>' for i in range(count))
    return f'<g transform="translate({x} {y})">{copies}</g>'


def gear(x: float, y: float, radius: float, color: str) -> str:
    """The sign for settings."""
    tooth = f'<rect x="{-0.2 * radius}" y="{-radius}" width="{0.4 * radius}" height="{0.4 * radius}" rx="2"/>'
    return (f'<g fill="{color}">{around(x, y, 8, tooth)}</g>'
            f'<circle cx="{x}" cy="{y}" r="{0.55 * radius}" fill="none" stroke="{color}" stroke-width="{0.42 * radius}"/>')
