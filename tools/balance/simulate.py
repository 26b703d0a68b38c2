#!/usr/bin/env python3
"""Simulates the first weeks of a child, a regular and a keen player, using the tables in assets/config.

simulate.py [days] [players of each kind] [--refuse]     --refuse: they take no special offers

Prints how far they get, as tables, and the numbers that the balance is tuned for. Fights aren't played: their
results are drawn at random from fights.json, where play.py has stored how often a car of a given strength wins
a level, and with how many stars. The players behave like those of live.py: see game/bots/fan.cpp.
"""
import json
import math
import os
import random
import statistics
import sys
from collections import Counter

HERE = os.path.dirname(os.path.abspath(__file__))
ASSETS = os.path.join(HERE, "..", "..", "assets")
KINDS = {  # hour and minutes of each session, seconds between presses, ads and arena matches per session
    "child": dict(sessions=[(16, 10)], look=1.2, videos=2, matches=1),
    "regular": dict(sessions=[(8, 15), (19, 15)], look=0.9, videos=3, matches=3),
    "keen": dict(sessions=[(8, 30), (13, 30), (18, 30), (21, 30)], look=0.6, videos=4, matches=6),
}
FIRST_LESSON, AROUND_A_FIGHT, REVIVAL = 55, 18, 14        # seconds; the second is for loading, the countdown and reading the results
SKILL = -0.35                  # of the test driver in the arena, relative to the average player there
PRICE_ROW = {"Alloy": "alloy", "Chems": "chems", "Electronics": "electronics", "Energycell": "energycells"}
RESOURCES = list(PRICE_ROW)
CURRENCY = {"Ruby": "Ruby", "Alloy": "Alloy", "Chem": "Chems", "Electronic": "Electronics", "Energycell": "Energycell"}
BOX = "GiftBoxesConfig+GiftBox+GiftBox_Type"
SLOTS = {"GadgetSlotUnlock": "Gadget", "RamSlotUnlock": "Ram", "TurretSlotUnlock": "Turret", "DronSlotUnlock": "Drone"}
CURVES = {"HP": "HP", "DamageEat": "DamageEat", "Speed": "Speed", "Turbo": "Turbo"}
EFFORT = {"Easy": 6, "Medium": 20, "Hard": 45}      # minutes of play for a weekly mission


def load(name, folder=os.path.join(ASSETS, "config")):
    with open(os.path.join(folder, name + ".json"), encoding="utf-8") as f:
        return json.load(f)


MEASURED, FIGHTS = load("measured", HERE), load("fights", HERE)
LEVELS = {row["id"]: row for row in load("levels", os.path.join(ASSETS, "levels"))["levels"] if row["id"] in FIGHTS}
LEVEL_RULES, CONSTANTS, SHOP = load("Levels_Config"), load("GameConstants_Config"), load("PremiumShop_Config")
DROPS = LEVEL_RULES["everyLevel"]["ResourcesList"]
BLOCKS = {b["ID"]: b["ResourceToUnlocks"] for b in load("BlockLevels_Config")["LevelsBlockers"]}
CARS = {c["ID"]: c for c in load("CarsData_Config")["Cars"]}
LADDERS = {c["ID"]: c for c in load("CarsUpgrades_Config")["Cars"]}
BOXES = {b["GiftBoxType"]: b for b in load("GiftBoxes_Config")["GiftBoxes"]}
AMOUNTS = {m["type"]: (m["min"], m["max"]) for m in load("GiftBoxes_Config")["minMaxValRewards"]}
SUPPLIES = load("EventsDeficitSurplusConfig")["eventsDeficitSurplus"]
WEIGHTS = {d["typeWeight"]: d["weight"] for d in load("WeightedProbabilityConfig")["datas"]}
SLOT_ROWS = load("SlotsForUnlockingBoxesConfig")["slots"]
WEEK, CINEMA = load("WeeklyMissions_Config"), load("Cinema_Config")["Panels"]
DAYS = [d["ListProgressiveDailyBonuses"] for d in load("DailyBonus_Config")["DailyBonusesList"]]
OFFERS = {o["TypeSku"]: o for o in SHOP["SpecialOffers"]}
EVENTS, CYCLE = load("SpecOffersEventsToShow_Config"), load("RepeatOffersConfig")["data"]["items"]
UPGRADE_OFFERS = {(row["type"], row["showSpecOfferAtUpgradeLevel"]) for row in load("SpecOfferEventUpgradeCarConfig")["data"]["cars"]}
LEAGUES = load("LeaguesConfig")["_datas"]
ENEMIES = load("Config_Library")["EnemyCFG"]["items"]     # those that the library pays for
ITEMS = {("Bomb", r["ID"]): r for r in load("Bombs_Config")["Bombs"]}      # in the order in which boxes search them
ITEMS.update({("Drone", r["ID"]): r for r in load("DronsConfig")["Drones"]})
ITEMS.update({("Gadget", r["ID"]): r for r in load("Gadgets_Config").values() if isinstance(r, dict)})
ITEMS.update({("Ram", r["ID"]): r for r in load("Gadgets_RamsConfig")["Rams"]})
ITEMS.update({("Turret", r["ID"]): r for r in load("Gadgets_GunsConfig")["Guns"]})


def tier_rows(row):
    return row.get("UpgradesRamBullet") or row["Upgrades"]


def worth(kind, id, tier):
    """Returns the strength that an item adds to a car, in upgrade levels of the first car."""
    return MEASURED["items"][kind][str(id)][tier - 1]


def shine(kind, id, tier):
    """Returns how good an item looks to a player, who only sees its rarity and tier."""
    rarity = ITEMS[kind, id]["rarity"]
    return 2.1 if rarity == "Legendary" else {"Common": 0.6, "Arena": 0.8, "Epic": 0.9}[rarity] * (1 + tier) / 2


def slots_of(car, steps):
    slots = dict(Gadget=0, Ram=0, Turret=0, Drone=0, Bomb=1)
    for step in LADDERS[car]["Upgrades"][:steps]:
        for entry in step["List"]:
            if entry in SLOTS:
                slots[SLOTS[entry]] += 1
    return slots


def car_strength(car, steps, memory={}):
    if (car, steps) not in memory:
        taken = [entry for step in LADDERS[car]["Upgrades"][:steps] for entry in step["List"]]
        hp, bite, speed, turbo = (CARS[car][c][taken.count(t)] for c, t in CURVES.items())
        factors = (1, math.log(hp / 100), math.log(bite / 0.6), math.log(speed / 100), math.log(1.65 / turbo))
        memory[car, steps] = sum(a * b for a, b in zip(MEASURED["car"], factors))
    return memory[car, steps]


def together(worths):
    """Returns the strength of several items combined. A full set is worth up to a fifth more than the sum of its parts."""
    total = sum(worths)
    return total * (1 + 0.2 * min(1, total / 9))


def weighted(rows, weight, rng):
    draw = rng.uniform(0, sum(map(weight, rows)))
    for row in rows:
        draw -= weight(row)
        if draw < 0:
            return row
    return rows[-1]


def opponent(league, rng):
    """Returns strength and items of a random arena opponent, chosen the way the game does it."""
    car = next((c for c in league["availablesCars"][1:] if rng.uniform(0, 100) < c["percentDrop"]), league["availablesCars"][0])
    id, steps = next(i for i, c in CARS.items() if c["type"] == car["type"]), rng.randint(car["minUpgrade"], car["maxUpgrade"])
    free = {kind: n or sum(s["List"].count(u) for s in LADDERS[id]["Upgrades"] for u, k in SLOTS.items() if k == kind)
            for kind, n in slots_of(id, steps).items()}          # a kind that no upgrade unlocks has all its slots open
    items = []
    for e in league["availablesEquipments"]:
        if rng.uniform(0, 100) < e["percentDrop"] and free[e["type"]] > 0:
            free[e["type"]] -= 1
            items.append((e["type"], e["id"], rng.randrange(e["minTier"], max(e["maxTier"], e["minTier"] + 1))))
    items.sort(key=lambda i: ["Drone", "Gadget", "Ram", "Turret", "Bomb"].index(i[0]))       # order of the slots
    return car_strength(id, steps) + together(worth(*i) for i in items), items


class Player:
    def __init__(self, kind, seed, refuse=False):
        self.kind, self.habits, self.rng, self.refuse = kind, KINDS[kind], random.Random(seed), refuse
        self.hour = self.left = self.played = 0.0                 # clock in hours, seconds left in the session, seconds played
        self.have = dict.fromkeys(["Ruby", *RESOURCES, "GoldenKeys", "SilverKeys", "Revive"], 0)
        self.spent = dict.fromkeys(["Ruby", *RESOURCES], 0)
        self.stars, self.cars, self.cards, self.card_steps = {}, {0: 0}, {}, {}
        self.items, self.boxes, self.slots, self.bought_slots, self.boxes_started, self.opened = [], [], [None], 0, 0, 0
        self.weights, self.supply = dict(WEIGHTS), -1             # index of the event that makes some things scarcer and others more plentiful
        self.blocks, self.lost, self.won, self.parts, self.map_box = set(), 0, 0, 0, 0
        self.driven, self.last = {}, None                         # levels played with each car, and the last one
        self.losses, self.beaten = 0, 0                           # defeats in the next level, and the strength at the last one
        self.results, self.eaten, self.enemies = 0, 0, [row for row in ENEMIES if row["countForOpen"] != 1]
        self.day, self.days, self.shelf, self.shelf_until, self.offered, self.cycle, self.cycle_from = -1, 0, [], 0, {}, 0, None
        self.gifts_from = self.vip_until = 0
        self.panels = [-99, 0, 0]                                 # hour when the row of rewards started, rewards taken, hour of the last one
        self.missions, self.points, self.week_from, self.line, self.week_ends = {}, 0, -999, set(), 0
        self.league, self.league_end, self.kills, self.factor, self.tickets, self.ticket_hour = 0, None, 0, 0.5, 5, 0
        self.matches, self.match_wins, self.seen, self.new = 0, 0, set(), []
        self.strengths = {}                                       # by car; cleared when anything changes
        self.arrived = {}                                         # strength at the first try of each level
        self.kits = [(0, 0, 0, [])]                               # strength, car, its upgrade level and equipment, at the start and after each game

    # --- bookkeeping
    def note(self, thing):
        if thing not in self.seen:
            self.seen.add(thing)
            self.new.append((self.hour, thing))

    def wait(self, seconds):
        self.left -= seconds
        self.hour += seconds / 3600

    def press(self, buttons):
        self.wait(buttons * self.habits["look"])

    def watch_video(self):
        """Returns whether the player gets the reward for an ad. With VIP status, no ad has to be watched."""
        if self.hour < self.vip_until:
            return True
        self.videos -= 1
        return self.videos >= 0

    def all_stars(self):
        return sum(self.stars.values())

    def affords(self, price):
        return all(self.have[r] >= n for r, n in price.items())

    def pay(self, price):
        for r, n in price.items():
            self.have[r] -= n
            self.spent[r] += n

    def get_car(self, car):
        if car not in self.cars:
            self.cars[car] = 0
            self.strengths = {}
            self.note(f"car {car}")

    def get_item(self, kind, id, tier):
        self.items.append((kind, id, tier))
        self.strengths = {}
        rarity = ITEMS[kind, id]["rarity"]
        if f"{kind} {id}" not in self.seen:
            self.press(8)                                  # tries it out and equips it
            self.have["Ruby"] += {"Common": 10, "Arena": 20, "Epic": 30, "Legendary": 0}[rarity]       # paid by the library
        self.note(f"{kind} {id}")
        if rarity != "Legendary":
            self.note(f"tier {tier}")

    def get_cards(self, car, count):
        self.cards[car] = self.cards.get(car, 0) + count

    def grant(self, type, count=1, id=None):
        """Grants a reward of the daily bonus, the cinema or the weekly missions."""
        box = {"GoldBox": "Golden"}.get(type) or (type[8:] if type.startswith("GiftBox_") else type[:-3] if type.endswith("Box") else None)
        if box:
            self.boxes.append(box)
        elif type == "Car":
            self.get_car(id)
        elif type == "TicketUpgrade_Car":
            self.get_cards(id if id in self.cars else self.best(), count)
        elif type == "Drone":
            self.get_item("Drone", id, 1)
        else:
            self.have[{"Key_Golden": "GoldenKeys", "Key_Silver": "SilverKeys"}.get(type, type)] += count

    def plenty(self, kind):
        rows = SUPPLIES[self.supply]["typeWeightAndKoefs"] if self.supply >= 0 else []
        return next((row["koef"] for row in rows if row["typeWeight"] == kind), 1)

    # --- strength
    def strength(self, car=None):
        car = self.best() if car is None else car
        if car in self.strengths:
            return self.strengths[car]
        self.strengths[car] = car_strength(car, self.cars[car]) + together(worth(*item) for item in self.set_of(car))
        return self.strengths[car]

    def set_of(self, car):
        """Returns the best items for the open slots of a car."""
        chosen, items = [], sorted(dict.fromkeys(self.items), key=lambda item: shine(*item))
        for kind, count in slots_of(car, self.cars[car]).items():
            best = {item[1]: item for item in items if item[0] == kind}
            chosen += sorted(best.values(), key=lambda item: -shine(*item))[:count]
        return chosen

    def best(self):
        """Returns the car that the player drives: the most upgraded one of the most promising cars, unless another is upgraded much further."""
        cars, most = sorted(self.cars), max(car_strength(car, 10) for car in self.cars)
        known = max(cars, key=self.cars.get)
        best = max((car for car in cars if car_strength(car, 10) > most - 0.6), key=self.cars.get)
        return known if self.cars[known] - self.cars[best] >= 6 else best

    # --- boxes
    def open_box(self, kind):
        box, rng = BOXES[kind], self.rng
        self.opened += 1
        rows = [r for r in box["Rewards"] if not r.get("IsAnyWay")]
        drawn = [r for r in box["Rewards"] if r.get("IsAnyWay")]
        kinds = {r["type"] for r in box["Rewards"] if r["type"] in WEIGHTS}
        for _ in range(rng.randint(box["MinCountReward"], box["MaxCountReward"]) - len(drawn)):
            row = weighted(rows, lambda r: self.weights[r["type"]], rng)
            rows.remove(row)
            drawn.append(row)
            self.lower_weight(row, kinds)
        for row in drawn:
            count = rng.randint(row["MinCount"], row["MaxCount"])
            if row["type"] == "Card_UPG_Car":
                self.get_cards(rng.choice(list(self.cars)), count)
            elif row["type"] == "Ruby":
                factors = [m["KoefMultiplieRewardRubies"] for m in CONSTANTS["MultiplieRewardsFromGiftBoxes"] if m["NeedStars"] <= self.all_stars()]
                self.have["Ruby"] += int(count * factors[-1])
            else:
                self.have[row["type"]] += max(1, math.ceil(count * self.plenty(row["type"]) - 0.5))
        given, wanted = [], []
        for row in box["equipmentsRewards"]:
            if row.get("IsAnyWay") and not row["isRandom"]:
                given.append(row["equipmentType"])
                self.get_item(row["equipmentType"], row["ValueID"], row["tier"])
            elif row.get("IsAnyWay"):
                wanted.append(row)
            elif row["dropPercent"] > rng.uniform(0, 100):
                wanted.append(weighted(box["equipmentsRarity"], lambda r: r["dropPercent"], rng))
        for row in wanted:
            kind, id = self.balanced(row["rarity"], given)
            given.append(kind)
            self.get_item(kind, id, row["tier"])
        if box.get("dropCarReward") and box["percentDropCarReward"] > rng.uniform(0, 100):
            cars = [i for i, c in CARS.items() if i not in self.cars and c.get("unlocks", [{}])[0].get("type") == "ByStars" and c["NeedStarsToUnlock"] <= self.all_stars()]
            if cars:
                self.get_car(rng.choice(cars))

    def lower_weight(self, row, kinds):
        """Makes what was just drawn less likely next time, in proportion to its amount."""
        low, high = AMOUNTS[row["type"]]
        less = 0.01 + 0.09 * ((row["MinCount"] + row["MaxCount"]) / 2 - low) / (high - low)
        total = sum(self.weights[k] for k in kinds)
        for k in kinds:
            change = -less * total if k == row["type"] else less * WEIGHTS[k] / (1 - WEIGHTS[row["type"]] / total)
            self.weights[k] = min(1, max(0, self.weights[k] + change))
        self.weights["Revive"] = min(1, max(0, 1 - sum(w for k, w in self.weights.items() if k != "Revive")))

    def balanced(self, rarity, given):
        """Returns the item that a box gives: from the kind that the player has least of, and of that kind the one with the lowest total value."""
        pool = [key for key, r in ITEMS.items() if r["rarity"] == rarity and r["NeedStarsToUnlock"] <= self.all_stars()]
        pool = [key for key in pool if key[0] not in given] or pool
        owned = {key: [t for k, i, t in self.items if (k, i) == key] for key in pool}
        kinds = list(dict.fromkeys(k for k, _ in pool))
        kind = min(kinds, key=lambda k: sum(len(owned[key]) for key in pool if key[0] == k))
        pool = [key for key in pool if key[0] == kind]
        return self.rng.choice(pool) if kind == "Gadget" else min(pool, key=lambda key: sum(0.4 + worth(*key, t) for t in owned[key]))

    def garage(self):
        for i, slot in enumerate(self.slots):
            if slot and (slot[1] <= self.hour or self.hour < self.vip_until):
                self.slots[i] = None
                self.open_box(slot[0])
                self.press(8)
        prices = [r["price"] for r in SLOT_ROWS if "price" in r]
        rubies = sum(p["value"] for p in prices if "ResourcesType" in p)
        if not self.bought_slots and self.have["Ruby"] >= rubies + 50:
            self.pay({"Ruby": rubies})
            self.bought_slots = 1
        count = 1 + self.bought_slots + sum(self.all_stars() >= p["value"] for p in prices if "ResourcesType" not in p)
        while len(self.slots) < count:
            self.slots.append(None)
            self.note(f"slot {len(self.slots)}")
        while self.boxes and None in self.slots:
            self.boxes.sort(key=lambda b: BOXES[b]["TimeToTakeGiftBox"])
            kind = self.boxes.pop(0 if self.left > 300 else -1)
            fixed = CONSTANTS["LevelsTimePickLocking"]
            seconds = fixed[self.boxes_started] if self.boxes_started < len(fixed) else BOXES[kind]["TimeToTakeGiftBox"]
            self.boxes_started += 1
            key = BOXES[kind]["KeyUnlock"] + "Keys"
            if self.hour < self.vip_until:
                seconds = 0
            elif seconds > 60 and self.have[key] > 0:
                self.have[key] -= 1
                seconds = 0
            if seconds <= 60:
                self.press(12)
                self.wait(min(20, seconds))
                self.open_box(kind)
            else:
                self.slots[self.slots.index(None)] = (kind, self.hour + seconds / 3600)
        self.merge()
        self.upgrade()

    # --- upgrades
    def merge(self):
        again = True
        while again:
            again = False
            for key in sorted((item for item, count in Counter(self.items).items() if count >= 3), key=lambda item: item[2]):
                kind, id, tier = key
                if tier == 5 or ITEMS[kind, id]["rarity"] == "Legendary":
                    continue
                row = tier_rows(ITEMS[kind, id])[tier]["priceForMerge"]
                price, best = {r: row[n] for r, n in PRICE_ROW.items()}, self.best()
                cheap = self.cars[best] == 10 or sum(price.values()) <= sum(self.step_price(best).values()) / 2
                if self.affords(price) and cheap:
                    self.pay(price)
                    for _ in range(3):
                        self.items.remove(key)
                    self.get_item(kind, id, tier + 1)
                    self.note(f"merged {tier + 1}")
                    self.press(5)
                    again = True
                    break

    def step_price(self, car):
        ladder = LADDERS[car]
        return {r: int(ladder["PriceMultiplier"] * ladder["Upgrades"][self.cars[car]].get(r, 0)) for r in RESOURCES}

    def take_step(self, car):
        step = LADDERS[car]["Upgrades"][self.cars[car]]
        self.cars[car] += 1
        self.strengths = {}
        self.supply = max([self.supply] + [i for i, event in enumerate(SUPPLIES) if (event["carId"], event["onUpgCarLvl"]) == (car, self.cars[car])])
        self.press(5)
        self.note("upgrade")
        for entry in step["List"]:
            if entry in SLOTS:
                self.note(entry)
            elif entry.startswith("GiftBox_"):
                self.boxes.append(entry[8:])
        if not self.refuse and (CARS[car]["type"], self.cars[car] + 1) in UPGRADE_OFFERS and any(self.card_steps.values()):
            self.get_cards(car, self.card_steps.get(car, 0) + 3)

    def upgrade(self):
        while True:
            open_cars = [c for c in self.cars if self.cars[c] < 10]
            if not open_cars:
                return
            by_card = next((c for c in open_cars if self.cards.get(c, 0) > self.card_steps.get(c, 0)), None)
            if by_card is not None:                       # the n-th upgrade by cards takes n cards
                self.card_steps[by_card] = self.card_steps.get(by_card, 0) + 1
                self.cards[by_card] -= self.card_steps[by_card]
                self.take_step(by_card)
                continue
            car = self.best() if self.best() in open_cars else max(open_cars, key=self.cars.get)
            price = self.step_price(car)
            if self.affords(price):
                self.pay(price)
                self.take_step(car)
            elif not self.shop({r for r, n in price.items() if n > self.have[r]}):
                return

    def shop(self, missing):
        if self.hour >= self.shelf_until:
            cards = [c for c in SHOP["CardsCommon"] if c["CarId"] in self.cars]
            self.shelf = self.rng.sample(SHOP["ResourcesCommon"], SHOP["countResourcesInShop"]) + self.rng.sample(cards, min(SHOP["countCardsInShop"], len(cards)))
            self.shelf_until = self.hour + SHOP["HoursToResetCommons"]
        keep = 450 if not self.bought_slots and self.all_stars() > 12 else 60
        for row in self.shelf:
            is_card = "CarId" in row
            if (self.cars[row["CarId"]] < 10 if is_card else CURRENCY[row["Type"]] in missing) and self.have["Ruby"] >= row["Price"] * (2 if is_card else 1) + keep:
                self.shelf.remove(row)
                self.pay({"Ruby": row["Price"]})
                self.press(2)
                if is_card:
                    self.get_cards(row["CarId"], row["Quantity"])
                else:
                    self.have[CURRENCY[row["Type"]]] += row["Quantity"]
                return True
        return False

    # --- gifts in the shop: cars and items require stars; all others can be taken once until the shop is restocked, but only one kind of card
    def gifts(self):
        if self.hour >= self.vip_until and self.all_stars() >= OFFERS["VIP"]["NeedStarsToUnlock"]:
            self.vip_until = self.hour + OFFERS["VIP"]["hourToHide"]
        for row in SHOP["CarsPremium"]:
            if CARS[row["ID"]]["NeedStarsToUnlock"] <= self.all_stars():
                self.get_car(row["ID"])
        for row in SHOP["EquipmentsPremium"]:
            item = (row["Type"], row["ID"], 5)
            if item not in self.items and ITEMS[item[:2]]["NeedStarsToUnlock"] <= self.all_stars():
                self.get_item(*item)
        if self.hour < self.gifts_from:
            return
        self.gifts_from = self.hour + SHOP["HoursToResetCommons"]
        self.press(35)
        for row in SHOP["ResourcesRubyPremium"] + SHOP["ResourcesPremium"]:
            self.have[CURRENCY[row["Type"]]] += row["Quantity"]
        self.have["SilverKeys"] += SHOP["SilverKey"]
        self.have["GoldenKeys"] += SHOP["GoldKey"]
        self.get_cards(self.rng.choice(list(self.cars)), SHOP["CardsPremium"][0]["Quantity"])

    # --- special offers cost nothing, so the player takes them
    def take_offer(self, kind):
        offer = OFFERS[kind]
        self.press(3)
        for row in offer.get("Resources", []):
            self.have[CURRENCY[row["Type"]]] += row["Quantity"]
        self.have["SilverKeys"] += offer.get("SilverKeys", 0)
        self.have["GoldenKeys"] += offer.get("GoldKeys", 0)
        if "carId" in offer:
            self.get_car(offer["carId"])
        if "cardCarId" in offer:
            self.get_cards(offer["cardCarId"], offer["cardsForCountUprades"] * (self.card_steps.get(offer["cardCarId"], 0) + 3))
        for row in offer.get("equipmentsRewards", []):
            item = (row["type"], row["id"], 5)
            if item not in self.items:
                self.get_item(*item)

    def offers(self):
        for event in EVENTS["starsEvents"]:
            for kind in event["specOffers"]:
                if kind not in self.offered and self.all_stars() >= max(event["countStars"], CONSTANTS["needStarsToCanShowSpecOffers"]):
                    self.offered[kind] = self.hour
                    self.take_offer(kind)
        car = self.best()
        played = sum(self.driven.get(car, 0) >= n for n in EVENTS["countPlayLevels"])
        if played > self.offered.get(car, 0):
            self.offered[car] = played
            self.get_cards(car, self.card_steps.get(car, 0) + 3)
        for event in EVENTS["failLevelsEvents"]:
            kind = event["specOffers"][0]
            if self.lost >= event["countFailLevels"] and kind not in self.offered:
                self.offered[kind] = self.hour
                item = next(row for row in SHOP["EquipmentsPremium"] if row["TypeSku"] == kind)
                self.get_item(item["Type"], item["ID"], 5)
        if "Starter_Pack" in self.offered and self.hour >= (self.cycle_from or self.offered["Starter_Pack"] + 48):
            while OFFERS[CYCLE[self.cycle % len(CYCLE)]["type"]].get("carId") in self.cars:
                self.cycle += 1
            item = CYCLE[self.cycle % len(CYCLE)]
            self.cycle, self.cycle_from = self.cycle + 1, self.hour + item["minutesDelayToNext"] / 60
            self.take_offer(item["type"])

    # --- levels
    def play_level(self, id):
        """Returns the number of stars, 0 for a defeat."""
        row, rubies = LEVELS[id], self.have["Ruby"]
        self.last = id
        self.arrived.setdefault(id, self.strength())
        self.driven[self.best()] = self.driven.get(self.best(), 0) + 1
        self.press(4)
        stars = self.fight(FIGHTS[id])
        self.eat(int(FIGHTS[id]["kills"] + self.rng.random()))
        if stars:
            self.win(id, row, stars)
        else:
            self.lost += 1
            self.have["Ruby"] += int(row["reward"] * LEVEL_RULES["stars"][0]["laterRuby"] * LEVEL_RULES["LooseGame_RewardPercent"] / 100)
        self.results += 1
        if self.results % CONSTANTS.get("Results_MultiplierCountToX5", 5) == 0 and self.watch_video():      # an ad doubles the reward of this level
            self.have["Ruby"] += self.have["Ruby"] - rubies
        return stars

    def fight(self, fight):
        power, luck = self.strength(), self.rng.random()
        chance = lambda half, width: 1 / (1 + math.exp((half - power) / width))
        self.wait(fight["seconds"] + AROUND_A_FIGHT)
        is_wrecked = luck > chance(*fight["win"])
        if is_wrecked:
            if not self.is_revived():
                return 0
            self.wait(REVIVAL)
            if luck > chance(*fight["again"]):
                return 0
        if self.rng.random() > chance(*fight["stars2"]):
            return 1
        return 3 if not is_wrecked and self.rng.random() < chance(*fight["stars3"]) else 2

    def is_revived(self):
        """Returns whether the player is revived, which takes an ad or a booster."""
        if self.watch_video():
            return True
        boosters = self.have["Revive"]
        self.have["Revive"] = max(0, boosters - 1)
        return boosters > 0

    def eat(self, kills):
        """Adds the loot of eaten enemies: a ruby and something else each. The library pays when enough of a kind were eaten."""
        self.have["Ruby"] += kills
        for drop in self.rng.choices(DROPS, [row["percent"] * self.plenty(row["ResourceType"]) for row in DROPS], k=kills):
            kind = {"SilverKey_Box": "SilverKeys", "GoldKey_Box": "GoldenKeys"}.get(drop["ResourceType"], drop["ResourceType"])
            if kind in self.have:                          # turbo isn't kept after the level
                self.have[kind] += 1
        self.eaten += kills
        while self.enemies and self.eaten >= self.enemies[0]["countForOpen"]:
            row = self.enemies.pop(0)
            self.eaten -= row["countForOpen"]
            self.have[row["typeReward"]] += row["countReward"]

    def win(self, id, row, stars):
        before = self.stars.get(id, 0)
        self.won += 1
        for rule in LEVEL_RULES["stars"][:stars]:
            first = "first" if rule["star"] > before else "later"
            self.have["Ruby"] += int(row["reward"] * rule[first + "Ruby"])
            for r in row["loot"]:
                self.have[r] += rule[first + "Loot"]
        if not before:
            if row.get("gift"):
                self.boxes.append(row["gift"])
            for car, c in CARS.items():
                if c.get("CarLockedOn_PackIndex") and id == f"{c['CarLockedOn_PackIndex']}_{c['CarLockedOn_LevelIndex']}":
                    self.get_car(car)
            if row.get("rocket"):
                self.parts += 1
                if self.parts == 4:
                    self.boxes.append("Rocket")
                    self.note("rocket")
            self.note("level " + id)
            if id in ("1_4", "1_5", "2_3", "2_6"):
                self.note({"1_4": "library", "1_5": "cinema", "2_3": "arena", "2_6": "launch pad"}[id])
            if "boss" in row:
                self.have["Ruby"] += next(row["countReward"] for row in ENEMIES if row["countForOpen"] == 1)
        self.stars[id] = max(before, stars)

    def next_level(self):
        for id, row in LEVELS.items():
            if id in self.stars:
                continue
            if "keys" in row:                              # optional level, skipped until the player has the keys
                keys = {kind + "Keys": n for kind, n in row["keys"].items()}
                if id not in self.blocks and not self.affords(keys):
                    continue
                for key, n in keys.items() if id not in self.blocks else ():
                    self.have[key] -= n
                self.blocks.add(id)
                return id
            if self.all_stars() < row.get("stars", 0):
                return None
            if row.get("block") and row["block"] not in self.blocks:
                need = {r["ResourceType"]: r["Count"] for r in BLOCKS[row["block"]]}
                stars = need.pop("Stars", 0)
                if self.all_stars() < stars or not self.affords(need):
                    return None
                self.pay(need)
                self.blocks.add(row["block"])
            return id
        return None

    # --- arena
    def match(self):
        league, rng, skill = LEAGUES[self.league - 1], self.rng, SKILL
        foes = [opponent(league, rng) for _ in range(3)]
        power = self.strength()
        gap, factor = sum(f[0] for f in foes) / 3 - power, math.log(self.factor / 0.5)
        terms = (1, skill, gap, factor, skill * factor, (min(12, power) - 6) / 8, skill * gap)
        won = rng.random() < 1 / (1 + math.exp(-sum(a * b for a, b in zip(MEASURED["arenaWin"], terms))))
        self.kills += int(min(12, math.exp(sum(a * b for a, b in zip(MEASURED["arenaKills"], terms)))) + rng.random())
        self.press(6)
        self.wait(133)
        self.matches += 1
        self.match_wins += won
        rule = league["damageMultiply"]
        self.factor = min(rule["max"], self.factor + rule["stepIncrease"]) if won else max(rule["min"], self.factor + rule["stepDecrease"])
        if won:                                            # one of three boxes: up to two contain an item of a beaten car, the rest resources
            self.press(5)
            items = [i for i in rng.choice(foes)[1] if ITEMS[i[:2]]["UnlockType"] == "ByStars"][:2]
            box = rng.randrange(3)
            if box < len(items):
                self.get_item(*items[box][:2], 1)
            else:
                loot = league["defaultRewardsForLoot"]
                self.have[CURRENCY[loot["ResourcesType"]]] += rng.randint(loot["value"]["minCount"], loot["value"]["maxCount"])

    def league_day(self):
        if "arena" not in self.seen:
            return
        if self.league_end is not None and self.hour >= self.league_end:
            league, rng = LEAGUES[self.league - 1], self.rng
            users = [weighted(league["users"], lambda u: u["percentDrop"], rng) for _ in range(49)]
            kills = [sum(rng.randint(u["minKillsPerDay"], u["maxKillsPerDay"]) for _ in range(league["daysDuration"])) for u in users]
            place = 1 + sum(k > self.kills for k in kills) if self.kills else 50
            rewards = next((r["rewards"] for r in league["arrRewards"] if r["position"] == place), league["defaultRewards"])
            if place <= 5:
                rewards = rewards + league["rewardForWinLeague"]
                self.league = min(self.league + 1, len(LEAGUES))
            for r in rewards:
                if BOX in r:
                    self.boxes.append(r[BOX])
                elif "ResourcesType" in r:
                    self.have[CURRENCY[r["ResourcesType"]]] += r["value"]["count"]
            self.league_end = None
        if self.league_end is None:
            self.league = self.league or 1
            self.note(f"league {self.league}")
            self.league_end = (int(self.hour // 24) + LEAGUES[self.league - 1]["daysDuration"]) * 24
            self.kills, self.factor = 0, LEAGUES[self.league - 1]["damageMultiply"]["startValue"]

    # --- daily and weekly rewards
    def daily(self):
        if int(self.hour // 24) != self.day:
            self.day = int(self.hour // 24)
            rows = DAYS[self.days % len(DAYS)]
            row = rows[min(self.days // len(DAYS), len(rows) - 1)]
            self.days += 1
            self.grant(row["BonusType"], row["Count"], row.get("Id"))
            self.press(5)

    def cinema(self):
        if "cinema" not in self.seen:
            return
        if self.hour >= self.panels[0] + 6:
            self.panels = [self.hour, 0, -99]
        _, taken, last = self.panels
        if taken < len(CINEMA) and self.hour >= last + CINEMA[taken]["MinutesToUnlock"] / 60 and self.watch_video():
            row = self.rng.choice(CINEMA[taken]["Rewards"])
            self.panels[1:] = [taken + 1, self.hour]
            self.grant(row["Type"], row["RewardCount"], row.get("RewardID"))
            self.press(5)

    def weekly(self):
        if self.hour >= self.week_from + 168:
            self.week_from, self.points, self.line = self.hour, 0, set()
        for row in WEEK["TimesToReload"]:
            kind = row["Complexity"]
            since, free = self.missions.setdefault(kind, (self.played, 0))
            if self.hour < free:
                self.missions[kind] = (self.played, free)
            elif self.played - since >= EFFORT[kind] * 60:
                self.points += next(m["RewardPoints"] for m in WEEK["Missions"] if m["Complexity"] == kind)
                self.missions[kind] = (self.played, self.hour + row["Hours"])
        for i, row in enumerate(WEEK["RewardsLine"]):
            if self.points >= row["PointsToReward"] and i not in self.line:
                self.line.add(i)
                self.grant(row["Type"], row["RewardCount"], row["RewardID"])
        if self.points >= WEEK["WeeklyMission_Points"]:
            row = WEEK["LastRewardsLine"][min(self.week_ends, len(WEEK["LastRewardsLine"]) - 1)]
            self.week_ends += 1
            self.grant(row["Type"], row["RewardCount"], row["RewardID"])
            self.week_from = -999

    # --- a session
    def session(self, minutes):
        self.left, self.videos, self.losses, matches = minutes * 60, self.habits["videos"], 0, self.habits["matches"]
        if not self.stars:
            self.wait(FIRST_LESSON)
            self.press(40)                                 # looks at everything that is new
        self.press(12)                                     # looks at the weekly missions and the library
        self.daily()
        self.league_day()
        self.garage()
        while self.left > 0:
            before = self.left
            self.weekly()
            self.cinema()
            if not self.refuse:
                self.gifts()
                self.offers()
            self.tickets = min(5, self.tickets + (self.hour - self.ticket_hour) * 60 / CONSTANTS["minutesToNextTicket"])
            self.ticket_hour = self.hour
            if self.league and matches and self.tickets >= 1 and self.rng.random() < 0.4:
                while matches and self.tickets >= 1:
                    self.tickets, matches = self.tickets - 1, matches - 1
                    self.match()
            else:
                self.drive_on()
            self.league_day()
            self.garage()
            self.kits.append((self.strength(), self.best(), self.cars[self.best()], self.set_of(self.best())))
            self.played += before - self.left

    def drive_on(self):
        """Plays for the gift box on the map if there is one, otherwise the next level.

        After two defeats, the player replays old levels until they are stronger or start a new session.
        """
        if self.strength() > self.beaten + 0.3:
            self.losses = 0
        old = [id for id in self.stars if "boss" not in LEVELS[id] and id != self.last]
        is_poor = len(self.boxes) + sum(map(bool, self.slots)) < LEVEL_RULES["GiftBoxCount_MastActivateOnMap"]
        if old and self.all_stars() >= LEVEL_RULES["BoxOnMap_StarsToStart"] and (is_poor or self.hour >= self.map_box):
            self.map_box = self.hour + LEVEL_RULES["BoxOnMap_LifeTime_Hour"] + LEVEL_RULES["BoxOnMap_ToNext_Hour"]
            if self.play_level(self.rng.choice(old)):
                gold, silver = (LEVEL_RULES["BoxOnMap_Percent_" + kind] for kind in ("Gold", "Silver"))
                self.boxes.append("Golden" if self.rng.uniform(0, gold + silver) < gold else "Silver")
                self.note("map box")
            return
        level = self.next_level() if self.losses < 2 else None
        if level:
            won = self.play_level(level)
            self.losses, self.beaten = (0, self.beaten) if won else (self.losses + 1, self.strength())
        else:                                              # replays an old level, for its missing stars or its reward
            self.play_level(self.rng.choice([id for id in self.stars if self.stars[id] < 3] or list(self.stars) or ["1_1"]))

    def best_tier(self):
        return max([t for k, i, t in self.items if ITEMS[k, i]["rarity"] != "Legendary"], default=0)


def course(kind, days, count, refuse):
    """Simulates `count` players. Returns them, and a snapshot of each at the end of every day."""
    players, shots = [], {d: [] for d in range(1, days + 1)}
    for seed in range(count):
        p = Player(kind, seed, refuse)
        p.news = []
        for day in range(days):
            for hour, minutes in KINDS[kind]["sessions"]:
                known, p.hour = len(p.new), max(p.hour, day * 24 + hour)
                p.session(minutes)
                p.news.append(len(p.new) - known)
            shots[day + 1].append([len(p.stars), p.all_stars(), len(p.cars), p.cars[p.best()], p.strength(), len({i[:2] for i in p.items}),
                                   p.best_tier(), p.opened, p.league, p.have["Ruby"], p.spent["Ruby"]])
        players.append(p)
    return players, shots


def write_kits():
    """Writes kits.json: what a regular player drives at each strength, for play.py."""
    kits = sorted((kit for refuse in (True, False) for player in course("regular", 30, 10, refuse)[0] for kit in player.kits), key=lambda kit: kit[0])
    rows = []
    for strength in range(int(kits[-1][0]) + 1):
        near = [kit for kit in kits if abs(kit[0] - strength) < 0.4] or [min(kits, key=lambda kit: abs(kit[0] - strength))]
        some = [near[len(near) * i // 8] for i in (1, 3, 5, 7)]
        rows.append(f' "{strength}": ' + json.dumps([{"car": car, "steps": steps, "set": items} for _, car, steps, items in some]))
    with open(os.path.join(HERE, "kits.json"), "w", encoding="utf-8") as f:
        f.write("{\n" + ",\n".join(rows) + "\n}\n")


def main():
    if "--kits" in sys.argv:
        return write_kits()
    numbers = [int(a) for a in sys.argv[1:] if a.isdigit()]
    days, count = (numbers + [60, 20][len(numbers):])[:2]
    heads = ["levels", "stars", "cars", "best car's upgrade level", "strength", "kinds of items", "best tier", "boxes opened", "league", "rubies", "rubies spent"]
    for kind in KINDS:
        players, shots = course(kind, days, count, "--refuse" in sys.argv)
        print(f"\n**{kind}**\n\n| day | " + " | ".join(heads) + " |\n|" + "---|" * (len(heads) + 1))
        for day in (d for d in (1, 2, 3, 5, 7, 14, 30, 60) if d <= days):
            means = [statistics.mean(column) for column in zip(*shots[day])]
            print(f"| {day} | " + " | ".join(f"{m:.1f}" if m < 10 else f"{m:.0f}" for m in means) + " |")
        print()
        first = [next(h for h, t in p.new if t == "upgrade") * 60 - KINDS[kind]["sessions"][0][0] * 60 for p in players]
        week = len(KINDS[kind]["sessions"]) * 7
        bare = sum(n == 0 for p in players for n in p.news[:week]) / (week * count)
        print(f"first upgrade after {statistics.median(first):.1f} min; sessions in the first week without anything new: {bare:.0%}; "
              f"arena matches won: {sum(p.match_wins for p in players) / max(1, sum(p.matches for p in players)):.0%}")
        for thing in ("level 1_8", "level 2_6", "level 2_12", "level 3_8", "merged 2", "merged 3", "merged 4", "merged 5"):
            when = [h / 24 for p in players for h, t in p.new if t == thing]
            print(f"{thing}: " + (f"day {math.ceil(statistics.median(when))} ({len(when)} of {count})" if when else "never"), end="; ")
        hard = [id for id, row in LEVELS.items() if "boss" in row]
        print("\nstrength at the first try (and at which half of the games are won):",
              ", ".join(f"{id} {statistics.mean(p.arrived[id] for p in players if id in p.arrived):.1f} ({FIGHTS[id]['again'][0]:.1f})" for id in hard if any(id in p.arrived for p in players)))
        print("spent:", ", ".join(f"{r} {statistics.mean(p.spent[r] for p in players):.0f}" for r in RESOURCES))


if __name__ == "__main__":
    main()
