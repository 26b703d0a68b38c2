#!/usr/bin/env python3
"""Checks that every level can be driven and played, and that nothing hides the cars. Run it without arguments after any change.

Each fault is one line; the exit code is 1 if there are any. The game has to be built, because the script opens every level in it.
"""
import glob, itertools, json, math, os, re, subprocess, sys, tempfile
from concurrent.futures import ProcessPoolExecutor

ASSETS = os.path.join(os.path.dirname(os.path.abspath(__file__)), "..", "..", "assets")
HERE = os.path.join(ASSETS, "levels")
GAME = os.path.join(ASSETS, "..", "build", "release", "autovore")
CELL = 0.5                      # size of a grid cell, in units
CAR = 0.9                       # radius of a car
TURN = 5.7                      # radius of the tightest turn at full speed
HEADINGS = 12
SPEED = 8.0                     # minimum average over a lap, in units per second
SIGHT = ((-6.5, 15, -4.5), (-4.5, 15, -6.5))    # from a car to the camera, in normal and in mirrored levels
BUILT_IN = {"0_0", "1_1", "1_2", "1_3", "1_4", "1_5", "2_1", "2_2", "2_3", "2_201", "2_202", "2_203", "2_204", "2_205", "2_206"}
GROUPS = {0: {"Underground"}, 1: {"DownTown", "Arizona"}, 2: {"DownTown", "Arizona"}, 3: {"Forest"}}
DRIVEN_ON = {"ramp", "deck"}    # boxes that cars can drive on; all others block them
HOOD = 0.8                      # height of a car's hood
LYING = {"spawn": 1.8, "boosts": 1.8, "traps": 1.9, "stands": 1, "spots": 1, "posts": 0.7, "boxes3": 0.5}   # radius of what lies at each marker


def load(name):
    with open(os.path.join(HERE, name), encoding="utf-8") as f:
        return json.loads("".join(line for line in f if not line.lstrip().startswith("//")))


def curve(points, closed=True, step=0.5):
    """Returns a Catmull-Rom curve through the points, sampled about every `step` units."""
    n, out = len(points), []
    for i in range(n if closed else n - 1):
        at = (lambda k: points[k % n]) if closed else (lambda k: points[min(max(k, 0), n - 1)])
        a, b, c, d = at(i - 1), at(i), at(i + 1), at(i + 2)
        m = max(2, int(math.dist(b, c) / step))
        for j in range(m):
            t = j / m
            out.append(tuple(0.5 * (2 * q + (r - p) * t + (2 * p - 5 * q + 4 * r - s) * t * t + (3 * q - p - 3 * r + s) * t ** 3)
                             for p, q, r, s in zip(a, b, c, d)))
    return out if closed else out + [tuple(points[-1])]


def length(line):
    return sum(math.dist(a, b) for a, b in zip(line, line[1:] + line[:1]))


def outline(points, step=1):
    """Returns points on a closed line, at most `step` units apart."""
    return [(a[0] + (b[0] - a[0]) * i / n, a[1] + (b[1] - a[1]) * i / n)
            for a, b in zip(points, points[1:] + points[:1]) for n in [math.ceil(math.dist(a, b) / step)] for i in range(n)]


def forward(yaw):
    return math.sin(math.radians(yaw)), math.cos(math.radians(yaw))


def top(box, x, z):
    """Returns the height of a box's top face at a position, or None outside the box."""
    bx, by, bz, sx, sy, sz, yaw, pitch, _ = box
    a, p = math.radians(yaw), -math.radians(pitch)
    dx, dz = x - bx, z - bz
    u, w = dx * math.cos(a) - dz * math.sin(a), dx * math.sin(a) + dz * math.cos(a)
    v = (w + sy / 2 * math.sin(p)) / math.cos(p)
    return by + v * math.sin(p) + sy / 2 * math.cos(p) if abs(u) <= sx / 2 and abs(v) <= sz / 2 else None


def lip(ramp):
    """Returns the position and height of a ramp's upper end."""
    f = forward(ramp[6])
    ends = [(top(ramp, ramp[0] + f[0] * t / 10, ramp[2] + f[1] * t / 10) or 0, t / 10) for t in range(80)]
    high, t = max(ends)
    return ramp[0] + f[0] * t, ramp[2] + f[1] * t, high


def inside(line, x, z):
    odd = False
    for a, b in zip(line, line[1:] + line[:1]):
        if (a[1] > z) != (b[1] > z) and x < a[0] + (z - a[1]) * (b[0] - a[0]) / (b[1] - a[1]):
            odd = not odd
    return odd


def slit(walls, narrow=2.4):
    """Returns a position between two walls that is too narrow for a car to turn, or None."""
    def free(x, z):
        return inside(walls[0], x, z) and not any(inside(line, x, z) for line in walls[1:])
    for line in walls:
        for a, b in zip(line, line[1:] + line[:1]):
            far = math.dist(a, b)
            for i in range(math.ceil(far / 0.5)):
                t = (i + 0.5) / math.ceil(far / 0.5)
                x, z, u, v = a[0] + (b[0] - a[0]) * t, a[1] + (b[1] - a[1]) * t, (a[1] - b[1]) / far, (b[0] - a[0]) / far
                side = 1 if free(x + u * 0.05, z + v * 0.05) else -1
                if not all(free(x + u * side * narrow * k / 6, z + v * side * narrow * k / 6) for k in range(1, 7)):
                    return x, z
    return None


class Ground:
    """A layout with the sets of one level, on a grid."""

    def __init__(self, layout, kinds, dress=(), secret_open=True):
        self.x0, self.z0, x1, z1 = layout["size"]
        self.w, self.h = int((x1 - self.x0) / CELL), int((z1 - self.z0) / CELL)
        n = self.w * self.h
        self.free = bytearray(n)
        self.height = bytearray(n)                       # in units of 0.05
        self.fill(layout["walls"][0]["line"], 1)
        for wall in layout["walls"][1:]:
            self.fill(wall["line"], 0)
        self.inside = bytes(self.free)                   # within the walls, including obstacles
        for pit in layout.get("pits", []):
            self.fill(pit["poly"], 0)
        self.boxes = list(layout["boxes"])
        self.things = [(k, p) for k, l in layout["props"].items() for p in l]
        for name in dress:
            self.boxes += layout["sets"][name]["boxes"]
            self.things += [(k, p) for k, l in layout["sets"][name]["props"].items() for p in l]
        if not secret_open and "secret" in layout["markers"]:
            self.boxes += layout["markers"]["secret"]["locks"]
        for b in self.boxes:
            self.stamp_box(b)
        for b in self.boxes:
            if b[8] == "ramp":
                self.stamp_jump(b, layout.get("pits", []))
        for k, p in self.things:
            r, meets = kinds[k]["radius"], kinds[k]["meets"]
            if meets == "posts":                         # two posts with a beam on top
                f = forward(p[3] + 90)
                for side in (-2.2, 2.2):
                    self.disc(p[0] + f[0] * side * p[4], p[2] + f[1] * side * p[4], r)
            elif meets != "flat":
                self.disc(p[0], p[2], r * p[4])
        self.room = self.shrink(CAR)                     # possible positions of a car's center
        self.touch = self.shrink(0.7)

    def cell(self, x, z):
        i, j = int((x - self.x0) / CELL), int((z - self.z0) / CELL)
        return j * self.w + i if 0 <= i < self.w and 0 <= j < self.h else None

    def place(self, c):
        return self.x0 + (c % self.w + 0.5) * CELL, self.z0 + (c // self.w + 0.5) * CELL

    def fill(self, line, value):
        for j in range(self.h):
            z, cuts = self.z0 + (j + 0.5) * CELL, []
            for a, b in zip(line, line[1:] + line[:1]):
                if (a[1] > z) != (b[1] > z):
                    cuts.append(a[0] + (z - a[1]) * (b[0] - a[0]) / (b[1] - a[1]))
            cuts.sort()
            for a, b in zip(cuts[::2], cuts[1::2]):
                i0, i1 = max(0, math.ceil((a - self.x0) / CELL - 0.5)), min(self.w, math.ceil((b - self.x0) / CELL - 0.5))
                for i in range(i0, i1):
                    self.free[j * self.w + i] = value

    def around(self, x, z, r):
        i0, i1 = max(0, int((x - r - self.x0) / CELL)), min(self.w - 1, int((x + r - self.x0) / CELL))
        j0, j1 = max(0, int((z - r - self.z0) / CELL)), min(self.h - 1, int((z + r - self.z0) / CELL))
        return (j * self.w + i for j in range(j0, j1 + 1) for i in range(i0, i1 + 1))

    def disc(self, x, z, r):
        for c in self.around(x, z, r):
            if math.dist(self.place(c), (x, z)) <= r:
                self.free[c] = 0

    def stamp_box(self, b):
        for c in self.around(b[0], b[2], math.hypot(b[3], b[5]) / 2 + b[4]):
            t = top(b, *self.place(c))
            if t is None or t < 0.06:
                continue
            if b[8] in DRIVEN_ON:
                self.height[c] = max(self.height[c], min(255, int(t * 20)))
            elif b[1] - b[4] / 2 < 1.5:                  # cars can drive below a roof on posts
                self.free[c] = 0

    def stamp_jump(self, b, pits):
        """Marks the air that a car jumps through, over a pit in front of a ramp, as drivable."""
        x, z, high = lip(b)
        f, g = forward(b[6]), forward(b[6] + 90)
        for i in range(int(b[3] / 0.4) + 1):
            for j in range(14):
                side, ahead = i * 0.4 - b[3] / 2, j * 0.4 - 0.4
                px, pz = x + f[0] * ahead + g[0] * side, z + f[1] * ahead + g[1] * side
                if any(inside(pit["poly"], px, pz) for pit in pits):
                    c = self.cell(px, pz)
                    self.free[c], self.height[c] = 1, int(high * 20)

    def shrink(self, r):
        out, reach = bytearray(self.free), [(i, j) for i in range(-2, 3) for j in range(-2, 3) if math.hypot(i, j) * CELL <= r]
        for c in range(len(self.free)):
            if not self.free[c]:
                i, j = c % self.w, c // self.w
                if any(self.free[n] for n in (c - 1, c + 1, c - self.w, c + self.w) if 0 <= n < len(self.free)):
                    for di, dj in reach:
                        if 0 <= i + di < self.w and 0 <= j + dj < self.h:
                            out[c + di + dj * self.w] = 0
        return out

    def flood(self, start, mask):
        seen, todo = bytearray(len(mask)), [start]
        seen[start] = 1
        while todo:
            c = todo.pop()
            for n in (c - 1, c + 1, c - self.w, c + self.w):
                if 0 <= n < len(mask) and mask[n] and not seen[n] and self.height[n] - self.height[c] <= 6:
                    seen[n] = 1
                    todo.append(n)
        return seen

    def drives(self):
        """Returns three moves for each heading: the cells crossed, and the heading afterward. A turn covers 30 degrees."""
        moves = []
        for h in range(HEADINGS):
            a = math.radians(h * 360 / HEADINGS)
            row = []
            for turn in (-1, 0, 1):
                cells = []
                for k in range(1, 7):
                    t = k / 6 * math.radians(30)
                    side, ahead = (turn * TURN * (1 - math.cos(t)), TURN * math.sin(t)) if turn else (0, TURN * t)
                    x, z = math.sin(a) * ahead + math.cos(a) * side, math.cos(a) * ahead - math.sin(a) * side
                    o = round(x / CELL) + round(z / CELL) * self.w
                    if not cells or cells[-1] != o:
                        cells.append(o)
                row.append((cells, (h + turn) % HEADINGS))
            moves.append(row)
        return moves

    def search(self, starts, backwards=False):
        """Returns all (cell, heading) states that a car can reach from the given positions without reversing, or from which it can reach them."""
        room, height, n = self.room, self.height, len(self.room)
        moves = self.drives()
        if backwards:
            into = [[] for _ in range(HEADINGS)]
            for h, row in enumerate(moves):
                for cells, after in row:
                    into[after].append((cells, h))
        seen, todo = bytearray(n * HEADINGS), []
        for p in starts:                                 # a marker's heading is between two of the discrete ones
            for h in (int(p[3] / 360 * HEADINGS), int(p[3] / 360 * HEADINGS) + 1):
                todo.append(self.cell(p[0], p[2]) * HEADINGS + h % HEADINGS)
                seen[todo[-1]] = 1
        while todo:
            s = todo.pop()
            c, h = divmod(s, HEADINGS)
            for cells, other in (into[h] if backwards else moves[h]):
                first = c - cells[-1] if backwards else c
                if not 0 <= first < n or not room[first]:
                    continue
                last, good = first, True
                for o in cells:
                    k = first + o
                    if not (0 <= k < n and room[k] and height[k] - height[last] <= 6):
                        good = False
                        break
                    last = k
                if good:
                    q = (first if backwards else last) * HEADINGS + other
                    if not seen[q]:
                        seen[q] = 1
                        todo.append(q)
        return seen

    def usable(self, markers):
        """Returns the cells that a car can reach from the start and leave again for the main route, all without reversing.

        Also returns the same cells with a margin around them.
        """
        there, back = self.search([markers["start"]]), self.search(markers["routes"]["main"], True)
        good = bytearray(len(self.room))
        for c in range(len(good)):
            if self.room[c]:
                s = c * HEADINGS
                good[c] = any(there[s + h] and back[s + h] for h in range(HEADINGS))
        near = bytearray(good)
        reach = [(i, j) for i in range(-3, 4) for j in range(-3, 4) if math.hypot(i, j) <= 3.2]
        for c in range(len(good)):
            if good[c] and not (good[c - 1] and good[c + 1] and good[c - self.w] and good[c + self.w]):
                for i, j in reach:
                    near[c + i + j * self.w] = 1
        return good, near

    def clusters(self, cells):
        left, out = set(cells), []
        while left:
            c = left.pop()
            todo, size = [c], 0
            while todo:
                q = todo.pop()
                size += 1
                for n in (q - 1, q + 1, q - self.w, q + self.w):
                    if n in left:
                        left.remove(n)
                        todo.append(n)
            out.append((self.place(q), size * CELL * CELL))
        return out


def drive(ground, line, laps=1):
    """Simulates a car with the first car's values along a closed line, steering left, right or straight.
    Returns the seconds per lap and the positions where it touched something."""
    x, z = line[0]
    yaw = math.degrees(math.atan2(line[3][0] - x, line[3][1] - z))
    vx, vz = (7 * v for v in forward(yaw))
    at, time, hits, n, dt = 0, 0.0, [], len(line), 0.02
    under = last = ground.height[ground.cell(x, z)]
    while at < n * laps and time < 200:
        while at < n * laps + 40 and math.dist(line[(at + 1) % n], (x, z)) <= math.dist(line[at % n], (x, z)):
            at += 1
        goal, ahead = at, 0
        while ahead < 5.2:
            ahead += math.dist(line[goal % n], line[(goal + 1) % n])
            goal += 1
        wish = math.degrees(math.atan2(line[goal % n][0] - x, line[goal % n][1] - z))
        going = math.degrees(math.atan2(vx, vz))
        slip = (yaw - going + 180) % 360 - 180
        error = (wish - yaw + slip * 0.55 + 180) % 360 - 180
        if abs(error) > 4:
            yaw += math.copysign(100 * dt, error)
        f = forward(yaw)
        v = math.hypot(vx, vz)
        if v < 10:
            vx, vz = vx + f[0] * 40 * dt, vz + f[1] * 40 * dt
        v = math.hypot(vx, vz) or 1
        slow = max(0, 1 - 2 * dt - 2.94 * dt / v)
        vx, vz = vx * slow, vz * slow
        x, z = x + vx * dt, z + vz * dt
        time += dt
        for d in (-0.7, 0, 0.9):
            c = ground.cell(x + f[0] * d, z + f[1] * d)
            if d == 0:                                   # a high step is a wall
                under, last = (ground.height[c] if c is not None else 0), under
            if c is None or not ground.touch[c] or under - last > 6:
                if not hits or math.dist(hits[-1], (x, z)) > 4:
                    hits.append((round(x), round(z)))
                break
    return time / laps, hits


def hidden(ground, layout, kinds, x, z, camera, y=0.9):
    """Returns what hides the roof of a car from the camera, or None."""
    far = math.hypot(camera[0], camera[2])
    dx, dz, rise = camera[0] / far, camera[2] / far, camera[1] / far
    for name, cx, cz, r, high in ground.tall:
        t = (cx - x) * dx + (cz - z) * dz
        if 0 < t < 4 and abs((cx - x) * dz - (cz - z) * dx) < r and high > y + rise * max(0.05, t - r * 0.5):
            return name
    return None


def tall_things(layout, kinds, ground):
    out = []
    for x, z, w, d, yaw, h, _ in layout.get("houses", []):
        f, g = forward(yaw), forward(yaw + 90)
        for i in range(-2, 3):
            for j in range(-2, 3):
                out.append(("house", x + f[0] * d * i / 5 + g[0] * w * j / 5, z + f[1] * d * i / 5 + g[1] * w * j / 5, min(w, d) / 7, h))
    out += [("rock", x, z, w * 0.4, h) for x, z, w, h, _ in layout.get("rocks", [])]
    for b in ground.boxes:
        if b[8] not in DRIVEN_ON and b[1] + b[4] / 2 > 1.5 and b[8] != "canopy":
            f, g = forward(b[6]), forward(b[6] + 90)
            long, wide = (f, g) if b[5] > b[3] else (g, f)
            a, w = max(b[3], b[5]), min(b[3], b[5])
            n = max(1, round(a / w))
            for i in range(n):
                t = ((i + 0.5) / n - 0.5) * a
                out.append((b[8], b[0] + long[0] * t, b[2] + long[1] * t, w / 2, b[1] + b[4] / 2))
    for k, p in ground.things:
        if kinds[k]["height"] * p[4] > 1.5 and kinds[k]["meets"] == "solid":
            out.append((k, p[0], p[2], kinds[k]["radius"] * p[4], kinds[k]["height"] * p[4] * 0.8))
    return out


def check_layout(name, layout, kinds, dress):
    """Returns all faults of a layout with some of its sets."""
    bad, label = [], name + ("+" + "+".join(dress) if dress else "")
    say = lambda text: bad.append("%s: %s" % (label, text))
    g = Ground(layout, kinds, dress)
    g.tall = tall_things(layout, kinds, g)
    m = layout["markers"]
    x0, z0, x1, z1 = layout["size"]

    # Everything has to be on the floor.
    def listed():
        for b in g.boxes:
            yield b[8], b[0], b[2]
        for k, p in g.things:
            yield k, p[0], p[2]
        for r in layout.get("rocks", []) + layout.get("houses", []):
            yield "rock or house", r[0], r[1]
    for what, x, z in listed():
        if not (x0 <= x <= x1 and z0 <= z <= z1):
            say("%s at %g, %g is outside the floor" % (what, x, z))
    for wall in layout["walls"]:
        if any(not (x0 + 1 <= x <= x1 - 1 and z0 + 1 <= z <= z1 - 1) for x, z in wall["line"]):
            say("a wall is partly outside the floor")
    narrow = None if dress else slit([wall["line"] for wall in layout["walls"]])
    if narrow:
        say("a car would get stuck between the walls at %.1f, %.1f" % narrow)

    # Whatever stops a car has to look as if it could.
    solid = [(k, p[0], p[2], kinds[k]["height"] * p[4]) for k, p in g.things if kinds[k]["meets"] == "solid"]
    outer, *inner = [wall["line"] for wall in layout["walls"]]
    for what, x, z, high in solid:
        if high < HOOD and inside(outer, x, z) and not any(inside(line, x, z) for line in inner):
            say("%s at %g, %g stops cars, but is lower than their hoods" % (what, x, z))
    seen = [(x, z) for _, x, z, high in solid if high >= HOOD] + [(b[0], b[2]) for b in g.boxes + m.get("secret", {}).get("locks", [])]
    for wall in layout["walls"]:
        bare = [p for p in outline(wall["line"]) if wall["kind"] == "trees" and all(math.dist(p, q) > 2.5 for q in seen)]
        if bare:
            say("neither a tree nor a boulder shows the wall at %.1f, %.1f" % bare[0])

    start = g.cell(m["start"][0], m["start"][2])
    if start is None or not g.room[start]:
        return bad + ["%s: the start is not free" % label]
    origin = g.cell(0, 0)
    if not g.room[origin]:
        say("the origin (0, 0) is not free, but cars without a target head for it")

    good, near = g.usable(m)
    stands = g.flood(start, g.room)
    stuck = [c for c in range(len(good)) if stands[c] and not near[c]]
    for place, size in g.clusters(stuck):
        if size > 6:
            say("a car that cannot reverse gets stuck around %g, %g (%.0f square units)" % (*place, size))

    def reach(what, p, r):
        c = g.cell(p[0], p[2])
        if c is None or not all(g.free[k] for k in g.around(p[0], p[2], r) if math.dist(g.place(k), (p[0], p[2])) <= r):
            say("%s at %g, %g has less than %g units of free space around it" % (what, p[0], p[2], r))
        elif not any(near[k] for k in g.around(p[0], p[2], 1)):
            say("%s at %g, %g cannot be reached" % (what, p[0], p[2]))

    reach("start", m["start"], 1.8)
    for what, r in (("spawn", 1.8), ("teams", 2), ("pads", 2), ("boxes3", 1.2), ("spots", 1.4), ("stands", 1.2), ("traps", 1.6), ("boosts", 1.6), ("civils", 1.2), ("posts", 1.5)):
        for p in m.get(what, []):
            reach(what, p, r)
    for x, _, z, yaw in m.get("teams", []) if not dress else []:  # sets add crates, which cars break
        f = forward(yaw)
        if not all(g.room[g.cell(x + f[0] * ahead, z + f[1] * ahead)] for ahead in range(16)):
            say("a car that starts at %g, %g faces something less than 15 units away" % (x, z))
    for route, points in m["routes"].items():
        if "teams" not in m and min(math.dist(p, (m["start"][0], m["start"][2])) for p in curve([(q[0], q[2]) for q in points])) > 4:
            say("the start is not on route %s" % route)
    if any(math.dist(p[::2][:2], (m["start"][0], m["start"][2])) < 14 for p in m["spawn"]) and "teams" not in m:
        say("an enemy portal is within 14 units of the start")

    for k, p in g.things:
        if any(b[8] == "ramp" and (top(b, p[0], p[2]) or 0) > p[1] + 0.3 for b in g.boxes):
            say("%s at %g, %g is in a ramp" % (k, p[0], p[2]))

    # Whatever lies on the ground needs a place of its own.
    lying = [(what, p[0], p[2]) for what in LYING for p in m.get(what, [])]
    for what, x, z in lying:
        if any(g.height[c] for c in g.around(x, z, LYING[what]) if math.dist(g.place(c), (x, z)) <= LYING[what]):
            say("%s at %g, %g is partly in a ramp or under a deck" % (what, x, z))
        for k, p in g.things:
            if kinds[k]["meets"] not in ("flat", "posts") and math.dist((x, z), (p[0], p[2])) < LYING[what] + kinds[k]["radius"] * p[4]:
                say("%s at %g, %g overlaps %s at %g, %g" % (what, x, z, k, p[0], p[2]))
    for (what, x, z), (other, u, v) in itertools.combinations(lying, 2):
        if math.dist((x, z), (u, v)) < LYING[what] + LYING[other]:
            say("%s at %g, %g overlaps %s at %g, %g" % (what, x, z, other, u, v))

    for what, r in (("traps", 2.2), ("posts", 3)):
        for p in m.get(what, []):
            if "teams" not in m and any(math.dist(q, (p[0], p[2])) < r for l in m["routes"].values() for q in curve([(a[0], a[2]) for a in l])):
                say("%s at %g, %g blocks a route" % (what, p[0], p[2]))

    # Cars can follow the routes at speed without touching anything, and are never hidden from the camera.
    for route, points in m["routes"].items():
        line = curve([(p[0], p[2]) for p in points])
        seconds, hits = drive(g, line, 2)
        for h in hits[:3]:
            say("route %s: the car touches something at %d, %d" % (route, *h))
        if length(line) / seconds < SPEED:
            say("route %s: only %.1f units per second" % (route, length(line) / seconds))
        tight = next((p for p in line[::2] if not all(g.free[k] and g.height[k] - g.height[g.cell(*p)] <= 9 for k in g.around(*p, 1.5) if math.dist(g.place(k), p) <= 1.5)), None)
        if tight:
            say("route %s: blocked at %d, %d" % (route, *tight))
        for p in line[::3]:
            for camera in SIGHT:
                what = hidden(g, layout, kinds, *p, camera)
                if what:
                    say("route %s: a %s hides the car at %d, %d" % (route, what, *p))
                    break
            else:
                continue
            break

    if "rails" in layout:
        track = curve([(p[0], p[2]) for p in layout["rails"]])
        for x, z in track:
            if not g.room[g.cell(x, z)]:
                say("the train runs into something at %d, %d" % (x, z))
                break
        if length(track) < 60:
            say("the rails are too short for a train")

    # Cars jump with a speed of 10 units per second.
    for pit in layout.get("pits", []):
        for b in g.boxes:
            if b[8] != "ramp":
                continue
            f, (x, z, _) = forward(b[6]), lip(b)
            wet = [t / 10 for t in range(0, 100) if inside(pit["poly"], x + f[0] * t / 10, z + f[1] * t / 10)]
            if wet and wet[0] < 1.5 and wet[-1] > 3.8:
                say("the jump at %d, %d is %.1f units wide, but cars only fly 4 units" % (x, z, wet[-1]))
            for side in (-1, 1):
                a, aside = forward(b[6] + 90), side * (b[3] / 2 + 0.6)
                beside = g.cell(x + a[0] * aside - f[0] / 2, z + a[1] * aside - f[1] / 2)
                if wet and beside is not None and g.free[beside] and not g.height[beside]:
                    say("cars that miss the ramp at %d, %d fall into the water" % (x, z))
        reach("revive position", pit["revive"], 1.8)

    # The secret lane can't be reached while its locks are closed, and can be driven through while they are open.
    if "secret" in m:
        shut = Ground(layout, kinds, dress, False)
        seen = shut.flood(start, shut.room)
        inner = [p for p in m["secret"]["prizes"] if seen[shut.cell(p[0], p[2])]]
        if inner:
            say("the secret lane can be reached although its locks are closed")
        for p in m["secret"]["prizes"]:
            reach("secret prize", p, 1.2)
        for p in m["secret"]["exits"] + [m["secret"]["enter"]]:
            reach("secret volume", p, 0.8)
        # The clock stands still inside. It would never go on if a car could leave beside the exits.
        mask = bytearray(g.room)
        for x, y, z, yaw in m["secret"]["exits"]:
            volume = x, y, z, m["secret"]["width"] + 1, 2, 2, yaw, 0, "exit"  # including half the width of a car
            for c in g.around(x, z, m["secret"]["width"]):
                if top(volume, *g.place(c)) is not None:
                    mask[c] = 0
        seen = g.flood(start, mask)
        if any(seen[g.cell(p[0], p[2])] for p in m["secret"]["prizes"] + [m["secret"]["enter"]]):
            say("a car can leave the secret lane beside its exits")
    return bad


def job(args):
    try:
        return check_layout(*args)
    except Exception as e:                               # a broken file is reported as a fault
        return ["%s: cannot be read: %s %s" % (args[0], type(e).__name__, e)]


ENEMIES = {row["type"] for row in load(os.path.join("..", "config", "Enemies_Config.json"))["enemiesData"]}
for file in glob.glob(os.path.join(ASSETS, "templates", "enemies", "*.xml")):
    if 'id="TopGunPlatform"' in open(file, encoding="utf-8").read():
        ENEMIES.add(os.path.basename(file)[:-4] + " gun")
TRAPS = {os.path.basename(f)[:-4] for f in glob.glob(os.path.join(ASSETS, "templates", "traps", "*.xml"))}
FIXED = {                       # the launch pad, the map and the garage rely on these
    "rocket": {"1_7": 2, "2_3": 3, "2_8": 4, "2_11": 5}, "block": {"2_6": 1, "2_11": 2}, "gift": {"1_1": "Basic"},
    "boss": {"1_8": "Car_Enemy_Boss_01", "2_6": "Car_Enemy_Boss_02", "2_12": "Car_Enemy_Boss_03", "3_4": "Car_Enemy_Boss_04", "3_8": "Car_Enemy_Boss_05"}}


def check_rows(table, waves, layouts, places):
    rows, bad = table["levels"], []
    numbers = sorted(tuple(map(int, r["id"].split("_"))) for r in rows if r.get("type") != "Arena")
    levels = ["%d_%d" % n for n in numbers if n != (0, 0)]    # the campaign, in order
    aside = {r["id"] for r in rows if "keys" in r}            # optional levels, opened with keys
    road = [x for x in levels if x not in aside]
    for (pack, number), (after, next) in zip(numbers[1:], numbers[2:]):
        if (after, next) != (pack, number + 1) and (after, next) != (pack + 1, 1):
            bad.append("levels.json: %d_%d comes directly after %d_%d" % (after, next, pack, number))
    with open(os.path.join(ASSETS, "scenes", "map_v3.xml"), encoding="utf-8") as f:
        on_map = set(re.findall(r'<Map_Level_Item Pack="(\d+)" Level="(\d+)"', f.read()))
    for x in levels:
        if tuple(x.split("_")) not in on_map:
            bad.append("%s: has no position on the globe, see assets/scenes/map_v3.xml" % x)
    for name, preset in waves.items():
        for delay, gap, cars, portal, who in preset:
            if delay < 1 or gap <= 0 or cars < 1 or not who or set(who) - ENEMIES or not -1 <= portal <= 3:
                bad.append("waves.json: %s has an invalid wave" % name)

    for row in rows:
        say = lambda text: bad.append("%s: %s" % (row["id"], text))
        pack, number = map(int, row["id"].split("_"))
        d = layouts.get(row["layout"])
        if not d:
            say("no layout %s" % row["layout"])
            continue
        m = d["markers"]
        if row["route"] not in m["routes"]:
            say("layout %s has no route %s" % (row["layout"], row["route"]))
            continue
        if set(row["dress"]) - set(d.get("sets", {})):
            say("layout %s doesn't have all of the sets %s" % (row["layout"], row["dress"]))
        if row["light"] not in places[d["place"]]["hours"]:
            say("no time of day %s in %s" % (row["light"], d["place"]))
        if d["ships"] != "app" and (row["id"] in BUILT_IN or d["ships"] not in GROUPS[pack]):
            say("layout %s may not be downloaded yet when this level loads" % row["layout"])
        boards = row["traps"].count("springboard")
        if boards > len(m.get("boosts", [])) or len(row["traps"]) - boards > len(m["traps"]) or row["turrets"] > len(m.get("posts", [])):
            say("more traps or turrets than markers")
        for trap in set(row["traps"]) - TRAPS:
            say("there is no trap %s in assets/templates/traps" % trap)
        if row["civils"] > len(m["civils"]):
            say("%d civil cars, but only %d markers" % (row["civils"], len(m["civils"])))
        if row.get("type") == "Arena":
            if len(m.get("teams", [])) != 4 or not 8 <= len(m.get("stands", [])) <= 12:
                say("an arena needs four teams and 8 to 12 stands")
            if not set(row.get("also", [])) <= {r["id"] for r in rows if r.get("type") == "Arena"} - {row["id"]}:
                say("`also` must list other arenas")
            continue

        if row["waves"] not in waves:
            say("there are no waves %s" % row["waves"])
        elif not row["waves"].startswith("%d_" % pack):
            say("uses waves of another pack")
        if len(row["time"]) != 3 or min(row["time"]) < 10:
            say("needs three star phases of at least 10 seconds")
        gates = len(m["routes"][row["route"]])
        if not 0 <= row.get("guards", 0) < min(row["max"], gates + 1):
            say("more guards than gates on the route, or so many that `max` leaves none for the waves")
        for x, _, z, yaw in m["routes"][row["route"]][:row["mission"][1] + 1] if row["mission"][0] == "CheckPoint" else []:
            f = forward(yaw + 90)
            for what, p in ((what, p) for what in LYING for p in m.get(what, [])):
                if any(math.dist((p[0], p[2]), (x + f[0] * side, z + f[1] * side)) < LYING[what] + 0.4 for side in (-2.5, 2.5)):
                    say("%s at %g, %g is below a post of the gate at %g, %g" % (what, p[0], p[2], x, z))
        worn = d["boxes"] + [b for name in row["dress"] for b in d["sets"][name]["boxes"]]
        for pit in d.get("pits", []) if pack == 1 or "boss" in row else []:
            x, z = (sum(p[i] for p in pit["poly"]) / len(pit["poly"]) for i in (0, 1))
            if not any(b[8] == "deck" and top(b, x, z) for b in worn):
                say("needs a bridge over the water at %d, %d, for new players or for those who push a boss along" % (x, z))

        if len(m["pads"]) < 3:
            say("needs three pads")
        if "boss" not in row and len(m["boxes3"]) < 3:
            say("needs three hiding places for the gift box")
        if row.get("secret") and "secret" not in m:
            say("layout %s has no secret lane" % row["layout"])
        if row.get("secret", False) != (number % 3 == 0 and number > 0 and "boss" not in row):
            say("`secret` must be set for every third level of a pack without a boss, and for no other")
        if ("train" in row or row.get("boss") == "Car_Enemy_Boss_03") and "rails" not in d:
            say("layout %s has no rails" % row["layout"])
        for what, where in FIXED.items():
            if row.get(what) != where.get(row["id"]):
                say("%s should be %s, see FIXED in this script" % (what, where.get(row["id"])))
        asked = max(row.get("stars", 0), table["blocks"].get(str(row.get("block")), {}).get("Stars", 0))
        if asked > 2.6 * (levels.index(row["id"]) if row["id"] in road else 0):
            say("requires nearly all stars that can be won before it, or more")
        after = []
        if row["id"] in road:
            after = road[road.index(row["id"]) + 1:][:1]
            after += [x for x in levels[levels.index(row["id"]) + 1:][:1] if x in aside]
        if row["opens"] != after:
            say("opens %s instead of %s" % (row["opens"], after))
        if set(row.get("keys", {})) - {"Golden", "Silver"}:
            say("unknown kind of key")
        if row["reward"] != 20 * (pack + 1):
            say("the reward must be %d in this pack" % (20 * (pack + 1)))

    for name, d in layouts.items():
        paints = {q["kind"] for q in d["ground"]} - {"track"}
        if paints - set(places[d["place"]]["ground"]["paints"]) or len(paints) > 4:
            bad.append("%s: more than four kinds of ground, or one without a color" % name)
        solid = d["boxes"] + [b for s in d.get("sets", {}).values() for b in s["boxes"]] + d["markers"].get("secret", {}).get("locks", [])
        if {b[8] for b in solid} - set(table["boxes"]):
            bad.append("%s: a kind of box without a color" % name)
    for row in rows:
        markers = layouts[row["layout"]]["markers"]
        for x, _, z, *_ in markers["spots"] if row["mission"][0] == "ObjMoveDestroy" else []:
            if any(math.dist((x, z), (lock[0], lock[2])) < lock[3] / 2 + 3 for lock in markers.get("secret", {}).get("locks", [])):
                bad.append("%s: the container at %g, %g can block the entrance of the secret lane" % (row["id"], x, z))
        if "begin" in row:
            _, x, z, r = row["begin"]
            a, b, c, e = layouts[row["layout"]]["size"]
            if a - r < x < c + r and b - r < z < e + r:
                bad.append("%s: the set of its cut scene overlaps the level" % row["id"])

    way, whole = ([r for x in ids for r in rows if r["id"] == x] for ids in (road, levels))
    for a, b in [*zip(way, way[1:]), *((a, b) for a, b in zip(whole, whole[1:]) if {a["id"], b["id"]} & aside)]:
        same = [k for k in ("layout", "waves") if a[k] == b[k]] + (["mission"] if a["mission"][0] == b["mission"][0] else [])
        other = sum(a[k] != b[k] for k in ("flip", "route", "dress", "light", "traps"))
        if same or other < 3:
            bad.append("%s and %s are too similar (%s)" % (a["id"], b["id"], ", ".join(same) or "flip, route, dress, light, traps"))
    return bad


def open_in_game(levels):
    """Opens the levels in the game and returns the errors that it logs, for example if a mission needs more markers than the layout has."""
    script = "".join("open %s; wait 1; " % x for x in levels) + "quit"
    with tempfile.TemporaryDirectory() as home:
        told = subprocess.run([GAME, "flat", "--headless", "--do", script], env=os.environ | {"AUTOVORE_HOME": home}, stderr=subprocess.PIPE,
                              stdout=subprocess.DEVNULL, text=True)
    return [line[7:] for line in told.stderr.splitlines() if line.startswith("error: ")] + ["the game crashed"] * (told.returncode != 0)


def main():
    kinds, waves, table = load("kinds.json"), load("waves.json"), load("levels.json")
    places = {p["name"]: p for p in load(os.path.join("..", "config", "places.json"))["places"] if "ground" in p}
    files = glob.glob(os.path.join(HERE, "layouts", "*.json")) + glob.glob(os.path.join(ASSETS, "content", "*", "layouts", "*.json"))
    layouts = {os.path.basename(f)[:-5]: load(f) for f in sorted(files, key=os.path.basename)}
    worn = {(n, ()) for n in layouts} | {(r["layout"], tuple(r["dress"])) for r in table["levels"] if r["layout"] in layouts and set(r["dress"]) <= set(layouts[r["layout"]].get("sets", {}))}
    with ProcessPoolExecutor() as pool:
        bad = sum(pool.map(job, [(n, layouts[n], kinds, d) for n, d in sorted(worn)]), [])
        bad = bad or check_rows(table, waves, layouts, places)
        if not bad and not os.path.exists(GAME):
            bad = ["the game isn't built: tools/build release autovore"]
        elif not bad:
            levels = [r["id"] for r in table["levels"]]
            bad = list(dict.fromkeys(sum(pool.map(open_in_game, [levels[i::8] for i in range(8)]), [])))
    for line in bad:
        print(line)
    print("%d layouts in %d variants, %d levels: %s" % (len(layouts), len(worn), len(table["levels"]), "%d faults" % len(bad) if bad else "no faults"))
    return 1 if bad else 0


if __name__ == "__main__":
    sys.exit(main())
