#!/usr/bin/env python3
"""Lets a child, a regular and a keen player play the running game for weeks, and prints how far they get and what they come across.

    live.py                                   four weeks for each of the three
    live.py --player regular --days 7 --seeds 3

They press the real buttons and drive with the real keys, in virtual time; between sessions the device's date moves on. The results
are in build/lives, one folder per player: `notes` lists every press, `log` is the game's log, `home` has the saved game.
"""
import argparse, json, os, re, shutil, subprocess, sys
from collections import Counter, defaultdict
from concurrent.futures import ThreadPoolExecutor
from itertools import pairwise
from pathlib import Path
from statistics import mean, median

import simulate

ROOT = Path(__file__).resolve().parents[2]
DAYS_OPEN = {"child": 7, "regular": 1, "keen": 28}      # days until the game is closed and restarted
WALLET = ["Ruby", "Alloy", "Chems", "Electronics", "Energycell", "GoldenKeys", "SilverKeys", "Revive"]
ALONE = ["unshare", "-rn", "sh", "-c", 'ip link set lo up; exec "$@"', "-"]     # in its own network namespace, so that it doesn't reach the servers of other games
SEEN = ["levels", "stars", "cars", "best car's upgrade level", "strength", "kinds of items", "best tier", "boxes opened", "league", "rubies"]


def live(order, who, seed):
    """Runs one player and returns their folder."""
    life = order.lives / f"{who}-{seed}"
    shutil.rmtree(life, ignore_errors=True)
    life.mkdir(parents=True)
    with open(life / "log", "w", encoding="utf-8") as log:
        for day in range(1, order.days + 1, DAYS_OPEN[who]):
            script = f"seed {seed * 1000 + day}; live {who} {day} {min(DAYS_OPEN[who], order.days + 1 - day)} notes; quit"
            done = subprocess.run([*ALONE, "nice", "-n", "15", order.game, "PreSplash", "--headless", "--do", script],
                                  env=os.environ | {"AUTOVORE_HOME": str(life.absolute() / "home")}, cwd=life, stdout=subprocess.DEVNULL, stderr=log, check=False)
            if done.returncode:
                print(f"{life.name}: the game ended with {done.returncode} on day {day}", file=sys.stderr)
                break
    return life


class Life:
    """The notes of one player, parsed."""

    def __init__(self, folder):
        self.name, self.standings, self.first, self.sessions, self.stuck, self.wrong, self.screens = folder.name, [], {}, [], [], [], set()
        self.income, self.items, self.fights = defaultdict(Counter), set(), Counter()
        for line in (folder / "notes").read_text(encoding="utf-8").splitlines():
            hour, kind, what = line.split("\t", 2)
            hour = float(hour)
            if kind == "sitting":
                self.sessions.append(hour)
            elif kind == "standing":
                self.standings.append((hour, json.loads(what)))
                self.items |= {tuple(item.split()[:2]) for item in self.standings[-1][1]["items"]}
            elif kind == "tried":
                self.items.add(tuple(what.split()))
            elif kind in ("stuck", "wrong"):
                getattr(self, kind).append(f"{folder.name} {hour:.3f} {what}")
            elif kind == "screen":
                self.screens.add(what)
            elif kind in ("won", "lost"):
                self.fights[kind, what] += 1
                self.first.setdefault((kind, what), hour)
            elif kind == "wallet":
                *changes, state, button = what.split(" ", len(WALLET) + 1)
                place = f"{state} {re.sub(r' [0-9]+', '', button).split('/')[-1]}"
                for name, change in zip(WALLET, map(int, changes)):
                    self.income[place][name] += change
        log = (folder / "log").read_text(encoding="utf-8", errors="replace")
        self.errors = Counter(line for line in log.splitlines() if line.startswith("error: "))
        self.offers = set(re.findall(r"(?:SpecialOffers buy|OnPremium BUY) (\w+)", log))

    @staticmethod
    def strength(now):
        items = map(str.split, now["items"])
        return simulate.car_strength(now["car"], now["step"]) + simulate.together(simulate.worth(kind, id, int(tier)) for kind, id, tier in items)

    def at(self, day):
        """Returns the last status of that day, with the columns of simulate.py."""
        _, now = [each for each in self.standings if each[0] < day * 24][-1]
        return [now["levels"], now["stars"], now["cars"], now["step"], self.strength(now), now["kinds"], now["tier"], now["opened"], now["league"], now["wallet"][0]]

    def arrivals(self):
        """Returns the player's strength at the first fight in each level, interpolated linearly within a session."""
        met = {}
        for (_, level), hour in self.first.items():
            met[level] = min(hour, met.get(level, hour))
        ends = [(hour, self.strength(now)) for hour, now in self.standings]
        grown = [(begin, before, end, after) for begin, (_, before), (end, after) in zip(self.sessions, [(0, 0), *ends], ends)]
        return {level: before + (after - before) * (hour - begin) / (end - begin)
                for level, hour in met.items() for begin, before, end, after in grown if begin <= hour <= end}

    def wait(self):
        """Returns the longest wait for a new level, in days."""
        days = sorted(hour // 24 for (what, _), hour in self.first.items() if what == "won")
        return max((later - day for day, later in pairwise(days)), default=0)


def tell(who, lives, days):
    print(f"\n**{who}**\n\n| day | " + " | ".join(SEEN) + " |\n|" + "---|" * (len(SEEN) + 1))
    for day in (d for d in (1, 2, 3, 5, 7, 14, 21, 28, 60) if d <= days):
        means = [mean(column) for column in zip(*(life.at(day) for life in lives if life.standings))]
        print(f"| {day} | " + " | ".join(f"{m:.1f}" if m < 10 else f"{m:.0f}" for m in means) + " |")
    print("\nbosses beaten on day:", ", ".join(
        f"{boss} {median(when) / 24 + 1:.0f} ({len(when)} of {len(lives)})" for boss in ("1_8", "2_6", "2_12", "3_4", "3_8")
        if (when := [life.first["won", boss] // 24 * 24 for life in lives if ("won", boss) in life.first])) or "none")
    print("longest wait for a new level, in days:", ", ".join(f"{life.wait():.0f}" for life in lives))
    came = [life.arrivals() for life in lives]
    print("strength at the first try of each level:", ", ".join(
        f"{level} {median(strengths):.0f}" for level in simulate.LEVELS if (strengths := [met[level] for met in came if level in met])))
    for name, unit in (("savedKilobytes", "KB saved"), ("saveMilliseconds", "ms to save"), ("memoryMegabytes", "MB of memory")):
        print(f"{unit}: {mean(life.standings[0][1][name] for life in lives):.1f} after the first session, "
              f"{mean(life.standings[-1][1][name] for life in lives):.1f} at the end, at most {max(s[name] for life in lives for _, s in life.standings):.1f}")
    income = defaultdict(Counter)
    for life in lives:
        for place, sums in life.income.items():
            income[place].update(sums)
    print("income and spending of all these players together:")
    for place, sums in sorted(income.items(), key=lambda pair: -abs(pair[1]["Ruby"]))[:25]:
        print(f"  {place}: " + ", ".join(f"{name} {count:+}" for name, count in sums.items() if count))


def main():
    ask = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    ask.add_argument("--player", choices=DAYS_OPEN, help="run only this kind of player")
    ask.add_argument("--days", type=int, default=28)
    ask.add_argument("--seeds", type=int, default=1, help="players of each kind")
    ask.add_argument("--jobs", type=int, default=3, help="players that run at the same time")
    ask.add_argument("--game", type=os.path.abspath, default=ROOT / "build/release/autovore", help="the program to test")
    ask.add_argument("--lives", type=Path, default=ROOT / "build/lives", help="folder for the results")
    ask.add_argument("--tell", action="store_true", help="only print the results that are already there")
    order = ask.parse_args()
    players = [order.player] if order.player else list(DAYS_OPEN)
    with ThreadPoolExecutor(order.jobs) as pool:
        play = (lambda who, seed: order.lives / f"{who}-{seed}") if order.tell else (lambda who, seed: live(order, who, seed))
        waiting = {who: [pool.submit(play, who, seed) for seed in range(1, order.seeds + 1)] for who in reversed(players)}
        lives = {who: [Life(life.result()) for life in waiting[who]] for who in players}
    for who in players:
        tell(who, lives[who], order.days)
    everybody = [life for who in players for life in lives[who]]
    met = set().union(*(life.screens for life in everybody))
    print("\nscreens:", ", ".join(sorted(met)))
    print("items never tried:", ", ".join(f"{kind} {id}" for kind, id in simulate.ITEMS if not any((kind, str(id)) in life.items for life in everybody)) or "none")
    print("offers never taken:", ", ".join(kind for kind in simulate.OFFERS if not any(kind in life.offers for life in everybody)) or "none")
    errors = sum((life.errors for life in everybody), Counter())
    print("errors in the log:", *(f"\n  {count} x {line}" for line, count in errors.most_common(20)) if errors else ["none"])
    print("rewards that differ from what was shown:", *(f"\n  {what}" for life in everybody for what in life.wrong) if any(life.wrong for life in everybody) else ["never"])
    print("stuck:", *(f"\n  {where[:600]}" for life in everybody for where in life.stuck) if any(life.stuck for life in everybody) else ["never"])


if __name__ == "__main__":
    main()
