#!/usr/bin/env python3
"""Lets the test driver play the campaign in the running game, and prints the results, one row per level.

    play.py                                 20 games of every level, in a few minutes
    play.py --levels 1_1,1_5 --strength 0   two levels, with the new first car
    play.py --crowd                         shows how crowded the fights were, and how much turbo the driver had
    play.py --clocks --again                also sets the star clocks in levels.json, by the rule in docs/levels.md
    play.py --harden --games 32             shows how much damage the player should take for regular players to win as often as intended
    play.py --weigh --games 12              also uses weaker and stronger cars, and writes the probabilities for simulate.py to fights.json

The diaries of the games are in build/diaries, one file per game, such as 1_5-7.txt. Repeating a game gives the same result.
"""
import argparse, json, math, os, re, subprocess
from concurrent.futures import ThreadPoolExecutor
from itertools import zip_longest
from pathlib import Path
from statistics import mean, median
from tempfile import TemporaryDirectory

ROOT = Path(__file__).resolve().parents[2]
LEVELS = ROOT / "assets/levels/levels.json"
FIGHTS = ROOT / "tools/balance/fights.json"
KITS = json.loads((ROOT / "tools/balance/kits.json").read_text())
# Strength of a regular player at the first try of each level, as measured by live.py.
PAR = {f"{pack}_{i + 1}": strength for pack, row in ((1, [0, 1, 1, 2, 3, 3, 4, 4]), (2, [5, 5, 5, 7, 8, 8, 9, 9, 9, 9, 9, 10]), (3, [10, 11, 11, 11, 11, 12, 12, 13]))
       for i, strength in enumerate(row)}
FIRST = ("1_1", "1_2", "1_3", "1_4")  # in these, three quarters of the wins get three stars, in later levels a third or a quarter
STRONGER = 5                          # additional strength of players who come back for stars; the clocks of packs 2 and 3 are measured with it


def play(order, level, seed, strength, tough=None):
    """Plays one headless game with its own home folder and the car and equipment for that strength. Returns the last line of its diary."""
    diary = order.diaries / f"{level}-{seed}.txt"
    diary.unlink(missing_ok=True)
    kits = KITS[str(strength)]
    kit = kits[seed % len(kits)]
    carried = "".join(f"equip {kind} {id} {tier}; " for kind, id, tier in kit["set"])
    change = f"tough {level} {tough[0]} {tough[1]}; " if tough else ""
    script = (f"seed {seed}; take {kit['car']}; upgrade {kit['steps']}; {carried}{change}open {level}; "
              f"drive {diary.name} {'nobody' if order.nobody else 'teeth' if order.teeth else 'again' if order.again else ''}; quit")
    with TemporaryDirectory() as home:
        done = subprocess.run(["nice", order.game, "flat", "--headless", "--do", script], env=os.environ | {"AUTOVORE_HOME": home}, cwd=order.diaries,
                              stdout=subprocess.DEVNULL, stderr=subprocess.PIPE, text=True, check=False)
    if not diary.exists():
        raise SystemExit(f"{level}, game {seed} didn't end:\n{done.stderr[-2000:]}")
    return json.loads(diary.read_text().splitlines()[-1])


def clock(level, times):
    """Returns the seconds of the three star phases, from the times of all wins. docs/levels.md explains the rule."""
    share, slow = (3 / 4, 2) if level in FIRST else (1 / 3, 1.5) if level[0] == "1" else (1 / 4, 1.25)
    three, usual = max(10, math.ceil(sorted(times)[int(len(times) * share)])), median(times)
    return [three, max(10, round(slow * usual) - three), max(90, round((4 - slow) * usual))]


def number(values, pattern="{:.0f}"):
    """Returns the median, ignoring negative values, or a dash if there are no others."""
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


def crowd(level, games):
    """Returns how crowded the fights were: enemies within 4 units (median and 90th percentile), fractions of the time, bites per second."""
    time = sum(game["time"] for game in games)
    near = [sum(column) for column in zip_longest(*(game["near"] for game in games), fillvalue=0)]
    def at(share):
        return next(count for count in range(len(near)) if sum(near[:count + 1]) >= share * sum(near))
    return {"level": level, "near": at(0.5), "near 90": at(0.9), "heap": f"{sum(game['heaped'] for game in games) / time:.0%}",
            "hidden": f"{sum(game['hidden'] for game in games) / time:.0%}", "bites": f"{sum(game['bites'] for game in games) / time:.1f}",
            "turbo": f"{sum(game['turbo'] * game['time'] for game in games) / time:.0f}", "empty": f"{sum(game['empty'] for game in games) / time:.0%}"}


def fault(games, half, width):
    """Returns how badly a logistic curve fits the games. `half` is the value (mostly a strength) with even odds, `width` the width of the transition."""
    return sum(math.log1p(math.exp((half - value if well else value - half) / width)) for value, well in games)


def curves(games, below=0, halves=[half / 4 for half in range(-24, 121)], widths=(0.75, 1, 1.25, 1.5, 2, 3, 4)):
    """Returns the best-fitting curve for each level. Each level has its own half, all share one width."""
    def fit(level, width):                                 # with few games, the half stays near the level's intended strength minus `below`
        return min((fault(games[level], half, width) + ((half - PAR[level] + below) / 5) ** 2 / 2, half) for half in halves)
    width = min(widths, key=lambda width: sum(fit(level, width)[0] for level in games))
    return {level: [fit(level, width)[1], width] for level in games}


def weigh(order):
    """Plays each level with cars and equipment around its intended strength, and stores how strength affects the outcome.

    `win` counts wins without a wreck, `again` also those with one revival.
    """
    order.again = True
    with ThreadPoolExecutor(order.jobs) as pool:
        def ask(level):
            strengths = [min(max(0, PAR[level] + round(8 * (i + 0.5) / order.games - 4)), len(KITS) - 1) for i in range(order.games)]
            return [(strength, pool.submit(play, order, level, seed + 1, strength)) for seed, strength in enumerate(strengths)]
        asked = {level: ask(level) for level in order.levels}
        played = {level: [(strength, game.result()) for strength, game in waiting] for level, waiting in asked.items()}
    won = {level: [(strength, game) for strength, game in games if game["won"]] for level, games in played.items()}
    win = curves({level: [(strength, game["won"] and not game["wrecked"]) for strength, game in games] for level, games in played.items()})
    again = curves({level: [(strength, game["won"]) for strength, game in games] for level, games in played.items()}, below=5)
    stars = [curves({level: [(strength, game["stars"] >= count) for strength, game in games if count == 2 or not game["wrecked"]]
                     for level, games in won.items()}) for count in (2, 3)]
    fights = json.loads(FIGHTS.read_text())
    for level, games in played.items():
        fights[level] = {"kills": round(mean(game["kills"] for _, game in games), 1), "seconds": round(median(game["time"] for _, game in won[level] or games)),
                         "win": win[level], "again": again[level], "stars2": stars[0][level], "stars3": stars[1][level]}
        print(level, fights[level])
    FIGHTS.write_text("{\n" + ",\n".join(f' "{level}": {json.dumps(row)}' for level, row in fights.items()) + "\n}\n")


def harden(order):
    """Prints for each level how much damage the player should take to win without a wreck as often as intended.

    The numbers in levels.json rise from level to level. If the result for a level is far from its number, change its guards or waves.
    Do the same if an unsteered car lasts less than 15 seconds.
    """
    known = {row["id"]: row for row in json.loads(LEVELS.read_text())["levels"]}
    alone = argparse.Namespace(**vars(order) | {"nobody": True})
    with ThreadPoolExecutor(order.jobs) as pool:
        def ask(level):
            endurance, now = known[level].get("tough", [1, 1])
            hurts = [now * 2 ** (2 * (i + 0.5) / order.games - 1) for i in range(order.games)]
            return now, [(hurt, pool.submit(play, order, level, seed + 1, PAR[level], (endurance, hurt))) for seed, hurt in enumerate(hurts)], \
                [pool.submit(play, alone, level, order.games + seed, PAR[level]) for seed in range(1, 9)]
        asked = {level: ask(level) for level in order.levels}
        for level, (now, waiting, standing) in asked.items():
            games = [(-math.log(hurt), game.result()["won"]) for hurt, game in waiting]
            width = 0.3                                    # measured in 900 games
            tried = [value for value, _ in games]          # the result can't be outside the values that were tried
            half = min((min(tried) + (max(tried) - min(tried)) * i / 40 for i in range(41)), key=lambda half: fault(games, half, width))
            wanted = 0.4 if "boss" in known[level] else 0.85 if level[0] == "1" else 0.65
            hurt = math.exp(-half - width * math.log(wanted / (1 - wanted)))
            share = 1 / (1 + math.exp((half + math.log(now)) / width))
            lasts = median(game.result()["time"] for game in standing)
            print(f"{level}: {share:.0%} won without a wreck at {now}, {wanted:.0%} at {hurt:.2f}; an unsteered car lasts {lasts:.0f} s", flush=True)


def main():
    ask = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    ask.add_argument("--levels", type=lambda text: text.split(","), default=list(PAR), metavar="1_2,2_7")
    ask.add_argument("--games", type=int, default=20, help="games per level")
    ask.add_argument("--strength", type=int, help="of the car and its equipment; default: what a regular player has by then")
    ask.add_argument("--teeth", action="store_true", help="play without bombs")
    ask.add_argument("--again", action="store_true", help="come back from the first wreck, as most players do")
    ask.add_argument("--nobody", action="store_true", help="don't steer: measures how long the car lasts")
    ask.add_argument("--crowd", action="store_true", help="print how crowded the fights are")
    ask.add_argument("--jobs", type=int, default=3, help="games that run at the same time")
    ask.add_argument("--clocks", action="store_true", help="set the star clocks")
    ask.add_argument("--harden", action="store_true", help="print how much damage the player should take in each level")
    ask.add_argument("--game", type=os.path.abspath, default=ROOT / "build/release/autovore", help="the program to test")
    ask.add_argument("--diaries", type=Path, default=ROOT / "build/diaries", help="folder for the diaries")
    ask.add_argument("--weigh", action="store_true", help="write fights.json")
    order = ask.parse_args()
    order.diaries.mkdir(parents=True, exist_ok=True)
    if order.harden:
        return harden(order)
    if order.weigh:
        return weigh(order)
    rows = LEVELS.read_text()
    with ThreadPoolExecutor(order.jobs) as pool:
        def strength(level):
            return order.strength if order.strength is not None else PAR[level] + (STRONGER if order.clocks and level[0] != "1" else 0)
        played = {level: [pool.submit(play, order, level, seed + 1, strength(level)) for seed in range(order.games)] for level in order.levels}
        for level, waiting in played.items():
            games = [game.result() for game in waiting]
            columns = (crowd if order.crowd else row)(level, games)
            if level == order.levels[0]:
                print("".join(f"{name:>9}" for name in columns))
            print("".join(f"{value:>9}" for value in columns.values()), flush=True)
            if times := [game["clock"] for game in games if game["won"]]:
                rows = re.sub(rf'("id":"{level}",.*?"time":)\[.*?\]', lambda found: found[1] + json.dumps(clock(level, times), separators=(",", ":")), rows)
    if order.clocks:
        LEVELS.write_text(rows)


if __name__ == "__main__":
    main()
