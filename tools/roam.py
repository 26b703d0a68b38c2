#!/usr/bin/env python3
"""Lets players who do anything at all play the running game, side by side, and tells what went wrong.

    roam.py               an hour of play for each of eight players, in a minute or two
    roam.py --hours 100   all of them together
    roam.py --kills 2000  also kills the program so often at random moments; it has to go on from a whole saved game, with all that was
                          paid for and nothing older than ten seconds

Some begin anew, others own much or everything. Each closes the game now and then and goes on from what was saved. What the program
said lies in build/roam, one text a player. The same seed does the same, as far as the servers answer in the same order.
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
SITTING = 3600  # seconds, at most
CONTEXT = 25    # lines before an error
# Apart from other games on this machine, which would otherwise answer each other. A crash leaves its memory.
APART = ["unshare", "-rn", "sh", "-c", 'ip link set lo up; ulimit -c unlimited; exec "$@"', "sh"]


def notes(journal):
    """When the player owned what."""
    lines = journal.read_text().splitlines() if journal.exists() else []
    return [(float(time), owned) for time, owned in (line.split(" ", 1) for line in lines if " | " in line)]


def has_more(one, other):
    """Whether there is anything of which the first owns more."""
    return any(int(a) > int(b) for a, b in zip(one.split(), other.split()) if a != "|")


class Player:
    def __init__(self, order, seed):
        self.order, self.seed = order, seed
        self.beginning = list(BEGINNINGS)[seed % len(BEGINNINGS)]
        self.home = order.folder / f"home-{seed}"
        self.faults, self.memory, self.lost, self.runs = {}, [], [], 0
        self.played, self.date = 0, "2027-01-04T08:00:00Z"

    def start(self, scene, script, log, kill_after=None):
        """One run of the program, killed soon after it has said so many lines. Returns how many seconds it played."""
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
        """One line. Memory is that of the longest sitting: the middle of its first half, and of its second."""
        errors, half = sum(count for count, _ in self.faults.values()), len(self.memory) // 2
        line = f"player {self.seed}, {self.beginning}: {self.played / 3600:.1f} hours, {errors} errors"
        if half:
            line += f", {median(self.memory[:half]):.0f} and {median(self.memory[half:]):.0f} MB in {len(self.memory)} minutes"
        return line + (f", a kill took {max(self.lost):.1f} s" if self.lost else "")

    def crash(self, log):
        """Where it was, if somebody can tell."""
        core = self.home / "core"
        if not core.exists() or not which("gdb"):
            return ""
        stack = subprocess.run(["gdb", "-q", "-batch", "-ex", "bt 20", self.order.game, core], capture_output=True, text=True, check=False).stdout
        core.unlink()
        log.write(stack)
        own = re.findall(r"^#\d+ .*?([\w:~<>]+) \(.*? at .*?/((?:game|engine)/\S+)$", stack, re.M)
        return "".join(f", {function} at {place}" for function, place in own[:3])

    def note(self, line, lines):
        """The same fault counts once, whatever the numbers in it are."""
        kind = re.sub(r"-?\d+", "#", line.strip())[:200]
        count, context = self.faults.get(kind, (0, "".join(lines) + "Again: " + self.again + "\n"))
        self.faults[kind] = (count + 1, context)

    def killed(self, log, chance):
        """Kills the game somewhere and looks what the next start finds."""
        journal = self.home / "belongings"
        before = notes(journal)
        self.start([], f"roam 100000 {chance.randrange(10**6)} {self.date} {journal.name}", log, chance.randint(5, 300))
        after = notes(journal)
        if not before or not after:
            return
        found, end = after[0][1], before[-1][0]
        lasted = [until for (_, state), until in zip(before, [time for time, _ in before[1:]] + [end]) if state == found]
        if not lasted:
            self.note("error: After a kill the player has what he never had", [f"{state}\n" for _, state in before[-5:]] + ["found " + found + "\n"])
        elif end - lasted[-1] > 0:
            self.lost.append(end - lasted[-1])
            if self.lost[-1] > 10 or has_more(before[-1][1], found):
                self.note(f"error: A kill took the last {self.lost[-1]:.0f} s", [f"{time} {state}\n" for time, state in before[-5:]] + ["found " + found + "\n"])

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
    ask.add_argument("--hours", type=float, default=8, help="of play, all players together")
    ask.add_argument("--players", type=int, default=8)
    ask.add_argument("--first", type=int, default=0, metavar="SEED", help="of the first player")
    ask.add_argument("--kills", type=int, default=0, help="of all players together")
    ask.add_argument("--jobs", type=int, default=2, help="players at once")
    ask.add_argument("--game", type=os.path.abspath, default=ROOT / "build/release/autovore", help="the program")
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
        print(f"\n{count} times: {kind}\nplayer {seed} before the first:\n{context}")
    sys.exit(bool(faults))


if __name__ == "__main__":
    main()
