#!/usr/bin/env python3
"""Fails when an include points the wrong way: to a later floor, or round a circle of folders."""
import graphlib
import pathlib
import re
import sys

ROOT = pathlib.Path(__file__).resolve().parent.parent
# From the ground up. The fight's folders are one floor, and the only ones that may know each other.
FLOORS = [("engine", "protocol"), ("framework",), ("tables",), ("shell",), ("services",),
          ("battle", "combat", "presentation/field"), ("presentation",), ("packer", "devserver"), ("app",)]
FIGHT = 5


def floor_of(path):
    return next((i for i, rooms in enumerate(FLOORS) for room in rooms if path.startswith(room + "/")), None)


def folder_of(path):
    """A room's sub-folder, or for a file at the room's top that file alone."""
    return "the fight" if floor_of(path) == FIGHT else "/".join(path.split("/")[:2]).split(".")[0]


def includes():
    for room in sorted({room.split("/")[0] for rooms in FLOORS for room in rooms}):
        for file in sorted([*(ROOT / room).rglob("*.h"), *(ROOT / room).rglob("*.cpp")]):
            for included in re.findall(r'^#include "(.+)"', file.read_text(), re.MULTILINE):
                if floor_of(included) is not None:
                    yield file.relative_to(ROOT).as_posix(), included


def main():
    faults, uses = [], {}
    for file, included in includes():
        if floor_of(included) > floor_of(file):
            faults.append(f"{file} includes {included}, of a later floor")
        elif included.startswith("combat/ai/") and not file.startswith(("combat/ai/", "battle/FightTypes")):
            faults.append(f"{file} includes {included}: only trees name tasks")
        if folder_of(file) != folder_of(included):
            uses.setdefault(folder_of(file), set()).add(folder_of(included))
    try:
        graphlib.TopologicalSorter(uses).prepare()
    except graphlib.CycleError as circle:
        faults.append("A circle of includes: " + " -> ".join(reversed(circle.args[1])))
    sys.exit("\n".join(faults) or None)


if __name__ == "__main__":
    main()
