"""Checks that dependencies point one way. All modules share one include path, so the compiler can't.

The link lines must have no cycle, the engine must not link the game, and a file may include only what its module links,
directly or not. The argument is the table of modules that the build writes.
"""

import collections
import functools
import graphlib
import pathlib
import re
import sys

ROOT = pathlib.Path(__file__).resolve().parents[2]
ENGINE, GAME = ROOT / "Prog/System/Quintabel", ROOT / "Prog/game"
INCLUDE_PATH = [ENGINE, ROOT / "Prog", ROOT]
CHECKED = [ENGINE, GAME, ROOT / "platform", ROOT / "tools"]

Module = collections.namedtuple("Module", "folders sources links")


def read_modules(table):
    def paths(field):
        return [pathlib.Path(path).resolve() for path in field.split(";") if path]

    rows = (line.split("|") for line in pathlib.Path(table).read_text().splitlines())
    return {name: Module(paths(folders), paths(sources), links.split(";")) for name, folders, sources, links in rows}


MODULES = read_modules(sys.argv[1])
SOURCE_OWNERS = {source: name for name, module in MODULES.items() for source in module.sources}
FOLDER_OWNERS = {folder: name for name, module in MODULES.items() for folder in module.folders}


def owner_of(file):
    """A header that no module lists goes with the source of its name, or else with the nearest folder that is a module's."""
    by_folder = (FOLDER_OWNERS[folder] for folder in file.parents if folder in FOLDER_OWNERS)
    return SOURCE_OWNERS.get(file) or SOURCE_OWNERS.get(file.with_suffix(".cpp")) or next(by_folder, None)


@functools.cache
def reach_of(name):
    return {name}.union(*(reach_of(link) for link in MODULES[name].links if link in MODULES))


def includes_of(file):
    for name in re.findall(r'^#include "(.+)"', file.read_text(), re.MULTILINE):
        yield from (folder / name for folder in INCLUDE_PATH if (folder / name).is_file())


def faults():
    for file in sorted(file for folder in CHECKED for file in folder.rglob("*") if file.suffix in (".h", ".cpp")):
        owner = owner_of(file)
        for header in includes_of(file):
            is_linked = not owner or owner_of(header) in reach_of(owner)
            if not is_linked or (file.is_relative_to(ENGINE) and header.is_relative_to(GAME)):
                yield f"{file.relative_to(ROOT)} ({owner}) includes {header.relative_to(ROOT)} ({owner_of(header)})"


# This raises an error that names the cycle.
graphlib.TopologicalSorter({name: module.links for name, module in MODULES.items()}).prepare()
sys.exit("\n".join(faults()) or 0)
