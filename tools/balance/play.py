#!/usr/bin/env python3
"""Lets a simple driver play the campaign in the running game, and prints what he lived through, one row a level.

    play.py                              20 games of every level, in a few minutes
    play.py --levels 1_1,1_5 --steps 0   two levels, with the new first car
    play.py --clocks                     also sets the star clocks of levels.json by the rule of docs/levels.md
    play.py --weigh --games 8            with cars of all steps, and writes to fights.json what simulate.py draws from

The diaries of the games lie in build/diaries, one text a game: 1_5-7.txt. The same game always goes the same way.
"""
import argparse, json, math, os, re, subprocess
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path
from statistics import mean, median
from tempfile import TemporaryDirectory

ROOT = Path(__file__).resolve().parents[2]
LEVELS = ROOT / "assets/levels/levels.json"
FIGHTS = ROOT / "tools/balance/fights.json"
# Upgrade steps that the first car of a regular player has when he comes to a level.
STEPS = {f"{pack}_{i + 1}": step for pack, steps in ((1, [0, 0, 0, 1, 1, 1, 2, 2]), (2, [3, 3, 4, 4, 5, 5, 6, 7, 8, 8, 9, 9]), (3, [10] * 8))
         for i, step in enumerate(steps)}
FIRST = ("1_1", "1_2", "1_3", "1_4")  # here every second win gets three stars, later every third


def play(order, level, seed, steps):
    """One game without pictures, in a home of its own. Returns the last line of its diary."""
    diary = order.diaries / f"{level}-{seed}.txt"
    diary.unlink(missing_ok=True)
    script = f"seed {seed}; upgrade {steps}; open {level}; drive {diary} {'teeth' if order.teeth else ''}; quit"
    with TemporaryDirectory() as home:
        done = subprocess.run(["nice", order.game, "flat", "--headless", "--do", script], env=os.environ | {"AUTOVORE_HOME": home},
                              stdout=subprocess.DEVNULL, stderr=subprocess.PIPE, text=True, check=False)
    if not diary.exists():
        raise SystemExit(f"{level}, game {seed} didn't end:\n{done.stderr[-2000:]}")
    return json.loads(diary.read_text().splitlines()[-1])


def clock(level, times):
    """Three stars for the quickest wins; two up to 1.5 times the usual time; lost after 4 times, and never soon."""
    share, usual = 1 / 2 if level in FIRST else 1 / 3, median(times)
    three = max(10, math.ceil(sorted(times)[int(len(times) * share)]))
    return [three, max(10, round(1.5 * usual) - three), max(90, round(2.5 * usual))]


def number(values, pattern="{:.0f}"):
    """The middle one; a dash when there is none."""
    found = [value for value in values if value >= 0]
    return pattern.format(median(found)) if found else "-"


def row(level, games):
    won, kills = [game for game in games if game["won"]], sum(game["kills"] for game in games)
    return {"level": level, "won": f"{len(won) / len(games):.0%}",
            "3 stars": f"{mean(game['stars'] == 3 for game in won):.0%}" if won else "-",
            "time": number([game["time"] for game in won]),
            "health": number([game["health"] for game in won], "{:.0%}"),
            "seen": number([game["seen"] for game in games]),
            "bite": number([game["bite"] for game in games]),
            "teeth": f"{sum(game['teeth'] for game in games) / kills:.0%}" if kills else "-",
            "kills": f"{kills / len(games):.1f}",
            "stood": f"{mean(game['stood'] for game in games):.1f}",
            "pinned": f"{max(game['pinned'] for game in games):.1f}",
            "drowned": f"{mean(game['drowned'] for game in games):.0%}"}


def likely(games):
    """Half of them went well at the first number, in strength; the second tells how fast that changes around it."""
    def fault(half, width):
        return sum(math.log1p(math.exp((half - strength if well else strength - half) / width)) for strength, well in games)
    return min(((half / 4, width) for half in range(-24, 81) for width in (1, 1.5, 2, 3, 4)), key=lambda curve: fault(*curve))


def weigh(order):
    """Plays each level with the first car at every second step, and writes down how strength changes the outcome."""
    from simulate import car_strength
    fights = json.loads(FIGHTS.read_text())
    with ThreadPoolExecutor(order.jobs) as pool:
        played = {level: [(car_strength(0, steps), pool.submit(play, order, level, 100 * steps + seed, steps))
                          for steps in range(0, 11, 2) for seed in range(1, order.games + 1)] for level in order.levels}
        for level, waiting in played.items():
            games = [(strength, game.result()) for strength, game in waiting]
            won = [(strength, game) for strength, game in games if game["won"]]
            stars = {f"stars{count}": likely([(strength, game["stars"] >= count) for strength, game in won]) for count in (2, 3)}
            fights[level] = {"kills": round(mean(game["kills"] for _, game in games), 1), "seconds": round(median(game["time"] for _, game in won or games)),
                             "win": likely([(strength, game["won"]) for strength, game in games]), **stars}
            print(level, fights[level], flush=True)
    FIGHTS.write_text("{\n" + ",\n".join(f' "{level}": {json.dumps(row)}' for level, row in fights.items()) + "\n}\n")


def main():
    ask = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    ask.add_argument("--levels", type=lambda text: text.split(","), default=list(STEPS), metavar="1_2,2_7")
    ask.add_argument("--games", type=int, default=20, help="of each level")
    ask.add_argument("--steps", type=int, help="upgrades of the car, in place of what a regular player has by then")
    ask.add_argument("--teeth", action="store_true", help="no bombs")
    ask.add_argument("--jobs", type=int, default=3, help="games at once")
    ask.add_argument("--clocks", action="store_true", help="sets the star clocks")
    ask.add_argument("--game", default=ROOT / "build/release/autovore", help="the program")
    ask.add_argument("--diaries", type=Path, default=ROOT / "build/diaries", help="where the games are written down")
    ask.add_argument("--weigh", action="store_true", help="writes fights.json")
    order = ask.parse_args()
    order.diaries.mkdir(parents=True, exist_ok=True)
    if order.weigh:
        return weigh(order)
    rows = LEVELS.read_text()
    with ThreadPoolExecutor(order.jobs) as pool:
        played = {level: [pool.submit(play, order, level, seed + 1, STEPS[level] if order.steps is None else order.steps)
                          for seed in range(order.games)] for level in order.levels}
        for level, waiting in played.items():
            games = [game.result() for game in waiting]
            columns = row(level, games)
            if level == order.levels[0]:
                print("".join(f"{name:>9}" for name in columns))
            print("".join(f"{value:>9}" for value in columns.values()), flush=True)
            if times := [game["clock"] for game in games if game["won"]]:
                rows = re.sub(rf'("id":"{level}",.*?"time":)\[.*?\]', lambda found: found[1] + json.dumps(clock(level, times), separators=(",", ":")), rows)
    if order.clocks:
        LEVELS.write_text(rows)


if __name__ == "__main__":
    main()
