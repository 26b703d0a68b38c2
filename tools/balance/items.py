#!/usr/bin/env python3
"""Lets the test driver fight with each item of tier 1, and compares the item's damage with that of biting.

    items.py              all items that do damage, in a few minutes
    items.py Ram Drone    only these kinds
    items.py Drone 3      only the drone with the id 3

An item should add a certain fraction of the damage done by biting, which depends on its rarity and kind. To correct an item, multiply
its damage by the last column.
"""
import json, os, subprocess, sys
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path
from tempfile import TemporaryDirectory

ROOT = Path(__file__).resolve().parents[2]
LEVELS = ["1_5", "1_7", "2_3", "3_1"] * 3  # one game each
SHARE = {"Common": 0.35, "Arena": 0.48, "Epic": 0.55, "Legendary": 1.45}  # what a bomb should add
FACTOR = {"Bomb": 1, "Drone": 0.4, "Ram": 0.75, "Turret": 0.6, "Gadget": 0.75}  # what other kinds add in comparison
TABLES = {"Bomb": ("Bombs_Config", "Bombs"), "Drone": ("DronsConfig", "Drones"), "Ram": ("Gadgets_RamsConfig", "Rams"),
          "Turret": ("Gadgets_GunsConfig", "Guns"), "Gadget": ("Gadgets_Config", None)}


def rows(kind):
    table, name = TABLES[kind]
    data = json.loads((ROOT / f"assets/config/{table}.json").read_text())
    return data[name] if name else [row for row in data.values() if isinstance(row, dict) and "damage" in row["Upgrades"][0]]


def weigh(kind, number, seed):
    """Returns the damage done by biting and by the item."""
    with TemporaryDirectory() as home:
        file = Path(home) / "weight"
        script = f"seed {seed}; open {LEVELS[seed]}; weigh {file} {kind} {number}; quit"
        subprocess.run(["nice", ROOT / "build/release/autovore", "flat", "--headless", "--do", script], env=os.environ | {"AUTOVORE_HOME": home},
                       capture_output=True, check=False)
        return [float(part) for part in file.read_text().split()]


def main():
    kinds = sys.argv[1:] or list(TABLES)
    number = int(kinds.pop()) if kinds[-1].isdigit() else None
    items = [(kind, row) for kind in kinds for row in rows(kind) if number in (None, row["ID"]) and row["Name"] != "COPY DRONE"]  # copies other drones
    if not items:
        raise SystemExit("No such item does damage.")
    with ThreadPoolExecutor(3) as pool:
        bites = sum(bite for bite, _ in pool.map(lambda seed: weigh("", "", seed), range(len(LEVELS))))
        games = pool.map(lambda order: weigh(order[0], order[1]["ID"], order[2]), [(*item, seed) for item in items for seed in range(len(LEVELS))])
        weights = [sum(next(games)[1] for _ in range(len(LEVELS))) for _ in items]
    print(f"{'item':30}{'adds':>8}{'wanted':>8}{'times':>8}")
    for (kind, row), weight in zip(items, weights):
        wanted = SHARE[row["rarity"]] * FACTOR[kind]
        print(f"{kind + ' ' + row['Name']:30}{weight / bites:8.0%}{wanted:8.0%}{wanted * bites / max(weight, 1):8.2f}")


main()
