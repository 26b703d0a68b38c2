#!/usr/bin/env python3
"""Lets bots play the running game at random, in parallel, and reports what went wrong.

    roam.py               eight players for an hour of game time each, which takes a minute or two
    roam.py --hours 100   100 hours of game time in total
    roam.py --kills 2000  also kills the program 2000 times at random moments; the next start has to find an intact saved game, with
                          everything that was paid for and at most the last ten seconds missing

Some players start from scratch, others own a lot or everything. Each closes the game now and then and continues from the saved game.
The program's logs are in build/roam, one file per player. The same seed gives the same run, as long as the servers answer in the same order.
"""
import argparse, os, re, subprocess, sys
from collections import Counter, deque
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path
from random import Random
from shlex import join, quote
from shutil import copytree, rmtree, which
from signal import SIGKILL
from statistics import median
from threading import Timer

ROOT = Path(__file__).resolve().parents[1]
BEGINNINGS = {
    "new": "",
    "some days old": "upgrade 3; give Ruby 300; give Alloy 900; give Chems 900; give Golden 2; give Drone 1 1; give Bomb 1 2; cheat TutorSkip",
    "halfway": "cheat TutorSkip; cheat Levels open; cheat resources; upgrade 6; cheat +Drones; cheat +Rams; give GoldenKeys 9; meet 2; cheat Open Cinema",
    "rich": "cheat TutorSkip; cheat CompleateLvls; cheat Cars Open; cheat resources; upgrade 10; cheat +Drones; cheat +Gadgets; cheat +Rams; "
            "cheat +Turrets; cheat +Bombs; cheat ShowAllOffers; meet 30; cheat +RocketPards",
}
SITTING = 3600  # longest session, in seconds
CONTEXT = 25    # log lines shown before an error
# Runs each game in its own network namespace, so that it doesn't reach the servers of others. Crashes write a core dump.
APART = ["unshare", "-rn", "sh", "-c", 'ip link set lo up; ulimit -c unlimited; exec "$@"', "sh"]


def notes(journal):
    """Returns what the player owned at each time, as (time, belongings) pairs."""
    lines = journal.read_text().splitlines() if journal.exists() else []
    return [(float(time), owned) for time, owned in (line.split(" ", 1) for line in lines if " | " in line)]


def has_more(one, other):
    """Whether the first player owns more of anything than the second."""
    return any(int(a) > int(b) for a, b in zip(one.split(), other.split()) if a != "|")


class Player:
    def __init__(self, order, seed):
        self.order, self.seed = order, seed
        self.beginning = list(BEGINNINGS)[seed % len(BEGINNINGS)]
        self.home = order.folder / f"home-{seed}"
        self.faults, self.memory, self.lost, self.runs = {}, [], [], 0
        self.played, self.date = 0, "2027-01-04T08:00:00Z"

    def start(self, scene, script, log, kill_after=None):
        """Runs the program once, and kills it soon after it has logged `kill_after` lines. Returns the seconds played."""
        lines, last, known, memory = deque(maxlen=CONTEXT), 0, len(self.faults), []
        self.runs += 1
        before = self.order.folder / f"{self.seed}-{self.runs}"
        copytree(self.home, before)
        self.again = f"AUTOVORE_HOME={quote(str(before))} " + join([str(self.order.game), *scene, "--headless", "--do", script])
        log.write(self.again + "\n")
        game = subprocess.Popen([*APART, "nice", self.order.game, *scene, "--headless", "--do", script], stdout=subprocess.DEVNULL,
                                stderr=subprocess.PIPE, text=True, errors="replace", cwd=self.home, env=os.environ | {"AUTOVORE_HOME": str(self.home)})
        for number, line in enumerate(game.stderr):
            if number == kill_after:
                Timer(Random(script).uniform(0, 0.02), game.kill).start()
            log.write(line)
            lines.append(line)
            if line.startswith("error: ") or "runtime error" in line or "ERROR: " in line:
                self.note(line, lines)
            if found := re.match(r"(\d{4}-\d\d-\d\dT[\d:]+)[.\d]*Z?: (?:(\d+) KB in use, (\d+) s)?", line):
                self.date = found[1] + "Z"
                if found[2]:
                    memory.append(int(found[2]) / 1024)
                    last = int(found[3])
        code = game.wait()
        if code and not (kill_after and code == -SIGKILL):
            self.note(f"The program ended with status {code}{self.crash(log)}", lines)
        self.memory = max(self.memory, memory, key=len)
        if len(self.faults) == known:
            rmtree(before)
        return last

    def tell(self):
        """Returns a summary line. Memory is the median of the first and of the second half of the longest session."""
        errors, half = sum(count for count, _ in self.faults.values()), len(self.memory) // 2
        line = f"player {self.seed}, {self.beginning}: {self.played / 3600:.1f} hours, {errors} errors"
        if half:
            line += f", {median(self.memory[:half]):.0f} and {median(self.memory[half:]):.0f} MB in {len(self.memory)} minutes"
        return line + (f", a kill lost {max(self.lost):.1f} s" if self.lost else "")

    def crash(self, log):
        """Returns where the program crashed, if there is a core dump and gdb is installed."""
        core = self.home / "core"
        if not core.exists() or not which("gdb"):
            return ""
        stack = subprocess.run(["gdb", "-q", "-batch", "-ex", "bt 20", self.order.game, core], capture_output=True, text=True, check=False).stdout
        core.unlink()
        log.write(stack)
        own = re.findall(r"^#\d+ .*?([\w:~<>]+) \(.*? at .*?/((?:game|engine)/\S+)$", stack, re.M)
        return "".join(f", {function} at {place}" for function, place in own[:3])

    def note(self, line, lines):
        """Records a fault. Faults that differ only in their numbers are counted as the same."""
        kind = re.sub(r"-?\d+", "#", line.strip())[:200]
        count, context = self.faults.get(kind, (0, "".join(lines) + "To reproduce: " + self.again + "\n"))
        self.faults[kind] = (count + 1, context)

    def killed(self, log, chance):
        """Kills the game at a random moment and checks what the next start finds."""
        journal = self.home / "belongings"
        before = notes(journal)
        self.start([], f"roam 100000 {chance.randrange(10**6)} {self.date} {journal.name}", log, chance.randint(5, 300))
        after = notes(journal)
        if not before or not after:
            return
        found, end = after[0][1], before[-1][0]
        lasted = [until for (_, state), until in zip(before, [time for time, _ in before[1:]] + [end]) if state == found]
        if not lasted:
            self.note("error: After a kill the player owns something that they never had", [f"{state}\n" for _, state in before[-5:]] + ["found " + found + "\n"])
        elif end - lasted[-1] > 0:
            self.lost.append(end - lasted[-1])
            if self.lost[-1] > 10 or has_more(before[-1][1], found):
                self.note(f"error: A kill lost the last {self.lost[-1]:.0f} s", [f"{time} {state}\n" for time, state in before[-5:]] + ["found " + found + "\n"])

    def play(self):
        self.home.mkdir()
        chance = Random(self.seed)
        with (self.order.folder / f"{self.seed}.txt").open("w") as log:
            if BEGINNINGS[self.beginning]:
                self.start(["flat"], BEGINNINGS[self.beginning], log)
            for _ in range(self.order.kills // self.order.players):
                self.killed(log, chance)
            while self.played < self.order.seconds - 60:
                seconds = min(chance.randint(60, SITTING), self.order.seconds - self.played + 1)
                self.played += max(1, self.start([], f"roam {seconds} {chance.randrange(10**6)} {self.date}", log))
        return self


def main():
    ask = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    ask.add_argument("--hours", type=float, default=8, help="game time of all players together")
    ask.add_argument("--players", type=int, default=8)
    ask.add_argument("--first", type=int, default=0, metavar="SEED", help="seed of the first player")
    ask.add_argument("--kills", type=int, default=0, help="number of kills, all players together")
    ask.add_argument("--jobs", type=int, default=2, help="players that run at the same time")
    ask.add_argument("--game", type=os.path.abspath, default=ROOT / "build/release/autovore", help="the program to test")
    ask.add_argument("--folder", type=lambda text: Path(text).absolute(), default=ROOT / "build/roam", help="for homes and logs")
    order = ask.parse_args()
    rmtree(order.folder, ignore_errors=True)
    order.folder.mkdir(parents=True)
    order.seconds = order.hours * 3600 / order.players
    faults, contexts = Counter(), {}
    with ThreadPoolExecutor(order.jobs) as pool:
        for player in pool.map(lambda seed: Player(order, seed).play(), range(order.first, order.first + order.players)):
            print(player.tell(), flush=True)
            for kind, (count, context) in player.faults.items():
                faults[kind] += count
                contexts.setdefault(kind, (player.seed, context))
    for kind, count in faults.most_common():
        seed, context = contexts[kind]
        print(f"\n{count} times: {kind}\nlog of player {seed} before the first one:\n{context}")
    sys.exit(bool(faults))


if __name__ == "__main__":
    main()
