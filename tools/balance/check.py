#!/usr/bin/env python3
"""Checks that the tables in assets/config are consistent. Run it without arguments after any change.

Each fault is one line; the exit code is 1 if there are any. Needs only Python. To check each table by itself, run `./play --check`.
"""
import json
import os
import sys

TABLES = os.path.join(os.path.dirname(os.path.abspath(__file__)), "..", "..", "assets", "config")
RESOURCES = ["Alloy", "Chems", "Electronics", "Energycell"]
WEIGHTED = RESOURCES + ["GoldenKeys", "SilverKeys", "Revive"]
BOX = "GiftBoxesConfig+GiftBox+GiftBox_Type"
CURVES = {"HP": "HP", "DamageEat": "DamageEat", "Speed": "Speed", "Turbo": "Turbo", "Turn": "Turn", "StabilizeMultiplier": "Stabilize"}
SLOTS = {"GadgetsSlotsNum": "GadgetSlotUnlock", "RamsSlotsNum": "RamSlotUnlock", "TurretsSlotsNum": "TurretSlotUnlock", "DronesSlotsNum": "DronSlotUnlock"}
NO_MISSION = {"none", "KillCivils", "StarsCollect", "GoldenBox_Open", "SilverBox_Open"}   # types that never progress, or stop once all stars are won
WEEK_REWARDS = {"GoldBox", "SilverBox", "Car", "UpgradeCar", "BasicBox", "PlatinumBox", "BigBox", "RocketBox", "BronzeBox"}
faults = []


def expect(truth, text):
    if not truth:
        faults.append(text)


def load(name, needed=True):
    path = os.path.join(TABLES, name + ".json")
    if not needed and not os.path.exists(path):
        return None
    with open(path, encoding="utf-8") as f:
        return json.load(f)


def distinct(values):
    values = list(values)
    return len(values) == len(set(values))


def cars(levels):
    sold = {c["ID"] for c in load("PremiumShop_Config")["CarsPremium"]}
    catalog, ladders = load("CarsData_Config")["Cars"], {c["ID"]: c for c in load("CarsUpgrades_Config")["Cars"]}
    expect(sorted(c["ID"] for c in catalog) == sorted(ladders), "cars: each needs exactly one row in CarsUpgrades_Config")
    for car in catalog:
        name, steps = car["type"], ladders[car["ID"]]["Upgrades"]
        taken = [entry for step in steps for entry in step["List"]]
        for curve, entry in CURVES.items():
            values = car[curve]
            expect(len(values) == taken.count(entry) + 1, f"{name}: {curve} has {len(values)} values for {taken.count(entry)} upgrades of {entry}")
            grows = values == sorted(values, reverse=curve in ("Turbo", "StabilizeMultiplier"))
            expect(grows and distinct(values) and min(values) > 0, f"{name}: {curve} must get better with every upgrade")
        expect(max(car["Speed"]) < 500, f"{name}: Speed must stay below the turbo's 500")
        for slots, entry in SLOTS.items():
            expect(car[slots] == sum(entry in step["List"] for step in steps), f"{name}: {slots} is {car[slots]}, not the number of {entry} upgrades")
        expect(ladders[car["ID"]].get("isUpgradeOnlyByCards", False) != car.get("isIncludedUpgradedByResources", True),
               f"{name}: isUpgradeOnlyByCards and isIncludedUpgradedByResources contradict each other")
        expect(all(step.get("Currency", 100) == 0 for step in steps), f"{name}: an upgrade costs rubies (Currency is 100 unless set)")
        ways = [u["type"] for u in car.get("unlocks", []) if u["type"] != "ExclusiveInSpecOffer"]  # its pack is an additional way
        expect(len(ways) == (car["ID"] != 0), f"{name}: must have exactly one way to unlock it (the first car none)")
        expect(("ByReal" in ways) == (car["ID"] in sold), f"{name}: must have either both ByReal and a row in the shop, or neither")
        expect("ByStars" not in ways or car.get("NeedStarsToUnlock", 0) > 0, f"{name}: is unlocked by stars, but NeedStarsToUnlock is missing")
        if "ByMap" in ways and levels:
            level = levels.get(f"{car['CarLockedOn_PackIndex']}_{car['CarLockedOn_LevelIndex']}")
            expect(level and "boss" in level, f"{name}: the level that unlocks it has no boss")
    first = ladders[0]["Upgrades"][0]
    star = min(load("Levels_Config")["stars"], key=lambda s: s["star"])["firstLoot"]
    paid = levels["1_1"]["loot"] if levels else RESOURCES[:2]
    expect(all(first.get(r, 0) <= (star if r in paid else 0) for r in RESOURCES), "first car: one star of the first level must pay for the first upgrade")
    return {c["ID"]: c for c in catalog}


def items():
    lists = {"Bomb": load("Bombs_Config")["Bombs"], "Drone": load("DronsConfig")["Drones"], "Ram": load("Gadgets_RamsConfig")["Rams"],
             "Gadget": [r for r in load("Gadgets_Config").values() if isinstance(r, dict)], "Turret": load("Gadgets_GunsConfig")["Guns"]}
    measured = load("../../tools/balance/measured")["items"]
    for kind, rows in lists.items():
        expect(distinct(r["ID"] for r in rows), f"{kind}: duplicate id")
        for row in rows:
            name = f"{kind} {row['ID']}"
            shoots = row.get("typeRam") == "ShootingRam"
            tiers = row.get("UpgradesRamBullet" if shoots else "Upgrades", [])
            expect(len(tiers) == 5, f"{name}: {len(tiers)} tiers instead of 5")
            expect(len(measured[kind].get(str(row["ID"]), [])) == 5, f"{name}: tools/balance/measured.json has no values for its five tiers")
            expect(row["equipmentType"] == kind, f"{name}: is in the table of another kind")
            legendary = row["rarity"] == "Legendary"
            expect(legendary == (row["UnlockType"] == "ByReal"), f"{name}: legendary items must be sold in the shop (UnlockType ByReal), all others must not")
            if legendary:
                expect(all(t == tiers[0] for t in tiers), f"{name}: is shown as the top tier but owned as the first, so all tiers must be identical")
            else:
                prices = [sum(t.get("priceForMerge", {}).values()) for t in tiers]
                expect(prices == sorted(prices) and prices[0] == 0 and distinct(prices), f"{name}: merge prices must start at 0 and rise")
            for t in tiers:
                expect(t.get("TimeReload", 5) > 0 and t.get("ShootingRate_Sec", 1) > 0, f"{name}: a reload time of 0 divides by zero")
                expect("countScrapsFlameBomb" not in t or t["scrapReloadSecondToDamage"] > 0, f"{name}: scrapReloadSecondToDamage must be above 0")
                expect(kind != "Bomb" or min(t["damage"], t["radiusCheck"], t["explosionRadius"], t["explosionForce"]) > 0, f"{name}: damage, radius or force is 0")
    expect(any(r["ID"] == 1 for r in lists["Bomb"]), "bomb 1 must exist: all players start with it")
    expect(sorted(r["visualizePosition"] for r in lists["Gadget"]) == list(range(len(lists["Gadget"]))), "gadgets: visualizePosition must be 0, 1, 2 ... without gaps or duplicates")
    return {(k, r["ID"]): r for k, rows in lists.items() for r in rows}


def boxes(equipment, levels):
    asset = load("GiftBoxes_Config")
    kinds, limits = {b["GiftBoxType"]: b for b in asset["GiftBoxes"]}, {m["type"]: m for m in asset["minMaxValRewards"]}
    expect(len(asset["GiftBoxes"]) == len(kinds), "boxes: duplicate kind")
    expect(all(m["max"] > m["min"] for m in limits.values()) and set(limits) >= set(WEIGHTED), "minMaxValRewards: must have every weighted kind, with max above min")
    expect(any(b.get("dropCarReward") for b in kinds.values()), "boxes: none can contain a car, so cars for stars can never be won")
    free = {r["rarity"] for r in equipment.values() if r["NeedStarsToUnlock"] == 0}
    for name, box in kinds.items():
        expect(any(r.get("IsAnyWay") for r in box["Rewards"] + box["equipmentsRewards"]), f"{name} box: none of its contents are guaranteed")
        expect(not (name.startswith("Arena") and box.get("dropCarReward")), f"{name} box: must not contain a car, which would end the visit to the arena")
        expect(box["MinCountReward"] <= box["MaxCountReward"] and box["TimeToTakeGiftBox"] > 0, f"{name} box: invalid counts or opening time")
        for r in box["Rewards"]:
            expect(r["MinCount"] <= r["MaxCount"], f"{name} box: {r['type']} from {r['MinCount']} to {r['MaxCount']}")
            expect(r.get("IsAnyWay") or r["type"] in WEIGHTED, f"{name} box: {r['type']} has no weight, so it must be guaranteed")
            if r["type"] in WEIGHTED:
                expect(limits[r["type"]]["min"] <= r["MinCount"] and r["MaxCount"] <= limits[r["type"]]["max"], f"{name} box: {r['type']} outside minMaxValRewards")
        for r in box["equipmentsRarity"] + [e for e in box["equipmentsRewards"] if e.get("IsAnyWay")]:
            expect(r["rarity"] in free and 1 <= r["tier"] <= 5, f"{name} box: every {r['rarity']} item requires stars, or tier {r['tier']} is invalid")
        expect(box["equipmentsRarity"] or all(e.get("IsAnyWay") for e in box["equipmentsRewards"]), f"{name} box: random equipment needs equipmentsRarity")
    gift = levels["1_1"].get("gift") if levels else "Basic"
    expect(gift in kinds and all(r["type"] != "Card_UPG_Car" for r in kinds[gift]["Rewards"]), "the first box must not contain an upgrade card: in the upgrade lesson, players pay with resources")
    weights = load("WeightedProbabilityConfig")["datas"]
    expect(sorted(w["typeWeight"] for w in weights) == sorted(WEIGHTED) and abs(sum(w["weight"] for w in weights) - 1) < 1e-6, "weights: must have all seven kinds, with a sum of 1")
    slots = load("SlotsForUnlockingBoxesConfig")["slots"]
    expect([s["id"] for s in slots] == [0, 1, 2, 3] and sum(s.get("isDefaultUnlocked", False) for s in slots) == 1, "slots: must have ids 0 to 3, with one open from the start")
    constants = load("GameConstants_Config")
    expect(constants["LevelsTimePickLocking"] and constants["LevelsTimePickLocking"][0] < 30, "LevelsTimePickLocking: the first box must open within 30 seconds")
    stars = [m["NeedStars"] for m in constants["MultiplieRewardsFromGiftBoxes"]]
    expect(stars and stars[0] == 0 and stars == sorted(stars), "MultiplieRewardsFromGiftBoxes: must be in ascending order, starting at 0 stars")
    return kinds


def calendar(catalog):
    days = [d["ListProgressiveDailyBonuses"] for d in load("DailyBonus_Config")["DailyBonusesList"]]
    expect(len(days) == 7 and all(days), "daily bonus: must have seven days, each with a reward")
    given = [(i + 1, r["Id"]) for i, day in enumerate(days) for r in day if r["BonusType"] == "Car"]
    expect(given == [(7, c) for c, row in catalog.items() if row.get("unlocks", [{}])[0].get("type") == "ByDailyBonus"], "daily bonus: its car must be on day 7, and only there")
    cinema = load("Cinema_Config")
    expect(all(p["Rewards"] for p in cinema["Panels"]), "cinema: a panel has no reward")
    week = load("WeeklyMissions_Config")
    missions, line, ends = week["Missions"], week["RewardsLine"], week["LastRewardsLine"]
    expect([m["ID"] for m in missions] == list(range(len(missions))), "weekly missions: ids must be 0, 1, 2 ... without gaps")
    for c in ("Easy", "Medium", "Hard"):
        expect(sum(m["Complexity"] == c for m in missions) >= 2 and any(t["Complexity"] == c for t in week["TimesToReload"]), f"weekly missions: {c} needs at least two missions and a row in TimesToReload")
    expect(not {m["Type"] for m in missions} & NO_MISSION, "weekly missions: a type that never makes progress")
    with open(os.path.join(TABLES, "..", "templates", "map", "weekly_missions.xml"), encoding="utf-8") as f:
        pictures = f.read()
    expect(all(f'key="{m["Type"]}"' in pictures for m in missions), "weekly missions: a type without a picture in templates/map/weekly_missions.xml")
    expect(len(line) == 4 and len(ends) >= 2, "weekly missions: must have four rewards on the line, and at least two at the end")
    expect({r["Type"] for r in line + ends} <= WEEK_REWARDS, "weekly missions: unsupported type of reward")
    points = [r["PointsToReward"] for r in line] + [week["WeeklyMission_Points"]]
    expect(points == sorted(points) and distinct(points), "weekly missions: points must rise along the line")
    weekly = [c for c, row in catalog.items() if row.get("unlocks", [{}])[0].get("type") == "ByWeekly"]
    expect([r["RewardID"] for r in ends if r["Type"] == "Car"] == weekly and ends[0]["Type"] == "Car" and all(r["Type"] != "Car" for r in line),
           "weekly missions: its car must be the final reward of the first week, since the garage refers to it")


def shop(catalog, equipment):
    asset = load("PremiumShop_Config")
    for part in ("CardsCommon", "CardsPremium"):
        expect(sorted(r["CarId"] for r in asset[part]) == sorted(catalog), f"shop: {part} must have exactly one row per car")
    packs = sorted(asset["ResourcesCommon"], key=lambda r: (r["Type"], r["Quantity"]))
    expect(len(packs) >= asset["countResourcesInShop"], "shop: fewer resources than the shop shows")
    expect(all(a["Type"] != b["Type"] or a["Price"] / a["Quantity"] > b["Price"] / b["Quantity"] for a, b in zip(packs, packs[1:])),
           "shop: a resource must cost less each in a larger pack")
    sold = {(r["Type"], r["ID"]) for r in asset["EquipmentsPremium"]}
    legendary = {key for key, row in equipment.items() if row["rarity"] == "Legendary"}
    expect(sold == legendary, f"shop: must sell all legendary items and no others: {sorted(sold ^ legendary)}")
    offers = {o["TypeSku"]: o for o in asset["SpecialOffers"]}
    order, looks = list(offers), {v["specOfferType"]: v["typeVisual"] for v in asset["specialOfferVisualInPremiumShop"]}
    expect(len(offers) == len(asset["SpecialOffers"]), "offers: duplicate kind")
    expect(offers["VIP"]["hourToHide"] > 0 and offers["VIP"].get("isCanDropAgain", True), "offers: VIP must have hourToHide and be able to come again")
    expect([k for k, o in offers.items() if o.get("NeedStarsToUnlock", 0) > 0] == ["VIP"], "offers: VIP must require stars, and no other offer may: only its tile shows them")
    expect(not offers["Starter_Pack"].get("isCanDropAgain", True) and looks["Starter_Pack"] == "ByEvent", "offers: Starter_Pack must come only once, by event")
    expect(set(looks) >= set(offers), "offers: each needs a row in specialOfferVisualInPremiumShop")
    cards, packs = ({o[f]: order.index(k) for k, o in reversed(offers.items()) if f in o} for f in ("cardCarId", "carId"))
    expect(all(cards[c] < packs[c] for c in packs if c in cards and order[packs[c]] != "Starter_Pack"), "offers: a car's card pack must come before its car pack")
    for block in load("BlockLevels_Config")["LevelsBlockers"]:
        expect(any(o.get("unlockBlockedId") == block["ID"] for o in offers.values()), f"offers: none removes road block {block['ID']}")
    events, cycle = load("SpecOffersEventsToShow_Config"), load("RepeatOffersConfig")
    listed = [k for e in events["starsEvents"] + events["failLevelsEvents"] for k in e["specOffers"]]
    repeated = [i["type"] for i in cycle["data"]["items"]]
    for kind in listed + repeated + [cycle["activeAfterHide"]]:
        expect(kind in offers and kind != "VIP", f"offers: {kind} is used in an event, but it doesn't exist or is VIP")
    for kind in set(repeated) & set(offers):
        expect(offers[kind].get("isCanDropAgain", True) and offers[kind]["hourToHide"] > 0 and looks[kind] != "Always", f"offers: {kind} would stop the cycle for good")
    hasty = [k for k, o in offers.items() if o.get("isNeedShowBeforeRemove") and o.get("hourToNextCanShow", 0) <= 0]
    expect(not hasty, f"offers: {hasty} would come again immediately, without their last-chance window")
    first = min((e["countStars"] for e in events["starsEvents"] if cycle["activeAfterHide"] in e["specOffers"]), default=0)
    expect(cycle["minStarsToStart"] >= first + 3, f"offers: the cycle could start before {cycle['activeAfterHide']} has come: a level gives up to 3 stars")
    expect(not events["countPlayLevels"] or set(cards) == set(catalog), "offers: countPlayLevels needs a card pack for each car")


def leagues(catalog, equipment, kinds):
    names = {c["type"] for c in catalog.values()}
    rows = load("LeaguesConfig")["_datas"]
    expect([r["id"] for r in rows] == list(range(1, len(rows) + 1)), "leagues: ids must be 1, 2, 3 ... without gaps")
    for league in rows:
        name, factor = f"league {league['id']}", league["damageMultiply"]
        expect(all(league[f] for f in ("users", "availablesCars", "availablesAI_Ids")), f"{name}: needs users, cars and drivers")
        expect(factor["min"] <= factor["startValue"] <= factor["max"] and factor["stepDecrease"] <= 0 <= factor["stepIncrease"], f"{name}: invalid damageMultiply")
        expect("ResourcesType" in league["defaultRewardsForLoot"], f"{name}: the loot must be a resource")
        for rewards in [r["rewards"] for r in league["arrRewards"]] + [league["defaultRewards"], league["rewardForWinLeague"]]:
            found = [r[BOX] for r in rewards if BOX in r]
            expect(sum(b.startswith("Arena") for b in found) <= 1 and set(found) <= set(kinds), f"{name}: a list of rewards has more than one arena box, or an unknown box")
        expect(len(league["rewardForWinLeague"]) <= 3, f"{name}: more than three rewards for winning it")
        expect(league is not rows[-1] or not league["rewardForWinLeague"], f"{name}: the last league can't have rewardForWinLeague")
        for car in league["availablesCars"]:
            expect(car["type"] in names and 0 <= car["minUpgrade"] <= car["maxUpgrade"] <= 10, f"{name}: unknown car or invalid upgrades: {car['type']}")
        for e in league["availablesEquipments"]:
            expect((e["type"], e["id"]) in equipment and 1 <= e["minTier"] <= e["maxTier"] <= 6, f"{name}: unknown item or invalid tiers: {e['type']} {e['id']} (maxTier is exclusive)")
    # Pictures for a place in a league can be missed, since promoted players never return to it. Only in the last league can they be won later.
    sure = [r for league in rows for r in league["rewardForWinLeague"]] + [r for place in rows[-1]["arrRewards"] for r in place["rewards"]]
    icons = load("UsersIconsConfig")
    for kind, every, free in (("AvaIcon", "_avaDatas", "_defaultUnlockedAvas"), ("FrameIcon", "_avaFramesDatas", "_defaultUnlockedFrames")):
        missing = {i["id"] for i in icons[every]} - set(icons[free]) - {r["value"]["id"] for r in sure if r.get("PlayerIcons") == kind}
        expect(not missing, f"leagues: {kind} {sorted(missing)} can't be won")


def enemies(equipment, levels):
    rows = load("Enemies_Config")["enemiesData"]
    types = [r["type"] for r in rows]
    expect(distinct(r["id"] for r in rows) and distinct(types), "enemies: duplicate row or id")
    for kind in types:
        expect(os.path.exists(os.path.join(TABLES, "../templates/enemies", kind + ".xml")), f"enemies: {kind} has no template")
    library, parts = load("Config_Library"), {"Gadget": "GadgetsCFG", "Bomb": "BombsCFG", "Turret": "TurretsCFG", "Ram": "RamsCFG", "Drone": "DronesCFG"}
    for kind, part in parts.items():
        expect({i["id"] for i in library[part]["items"]} <= {i for k, i in equipment if k == kind}, f"library: {part} refers to an item that doesn't exist")
    expect({i["id"] for i in library["EnemyCFG"]["items"]} <= {r["id"] for r in rows}, "library: refers to an enemy that doesn't exist")
    expect([p["ID"] for p in load("RocketParts_Config")["Parts"]] == [1, 2, 3, 4, 5], "rocket: must have parts 1 to 5")
    if levels:
        sent = {enemy.removesuffix(" gun") for waves in load("../levels/waves").values() for wave in waves for enemy in wave[4]}
        missing = (sent | {l["boss"] for l in levels.values() if "boss" in l}) - set(types)
        expect(not missing, f"enemies: used in levels, but without a row: {', '.join(sorted(missing))}")


def blocks():
    rows = load("../levels/levels", needed=False)
    if rows:
        for block in load("BlockLevels_Config")["LevelsBlockers"]:
            wanted = {r["ResourceType"]: r["Count"] for r in block["ResourceToUnlocks"]}
            expect(rows["blocks"].get(str(block["ID"])) == wanted, f"road block {block['ID']}: its price differs from the one in levels.json")
    return {l["id"]: l for l in rows["levels"]} if rows else None


def main():
    levels = blocks()
    catalog, equipment = cars(levels), items()
    kinds = boxes(equipment, levels)
    calendar(catalog)
    shop(catalog, equipment)
    leagues(catalog, equipment, kinds)
    enemies(equipment, levels)
    print("\n".join(faults) or "The tables are consistent.")
    sys.exit(bool(faults))


if __name__ == "__main__":
    main()
