#pragma once

#include "engine/core/random.h"
#include "engine/scene/frame.h"
#include "engine/store/preferences.h"
#include "engine/store/xml.h"
#include "game/contracts/game_clock.h"
#include "game/data/config/config.h"
#include "game/data/progress/reconcile.h"
#include "tests/game/story.h"

#include <gtest/gtest.h>

/// A new saved game with a stopped clock, an empty home folder and the shipped tables.
struct SavedGame : testing::Test {
    void SetUp() override {
        Random::Seed(7);
        Configs::Reload();
        GameClock::Value() = DateTime(2026, 5, 4, 12);
    }
    void TearDown() override {
        Frame::Reset();
        Configs::Reload();
    }
    static void Start() {
        Progress::Game::ModifyProgressByConfigs();
        CheckValidBuyedCar_Bug();
        CheckValidProgress_CarsUpgrades();
        CheckValidProgress_CinematicsCount();
        CheckValidProgressOffers();
        AdaptProgressToNewVersion::Do();
        ModifierProgressForTutorial::Modify();
    }
    static void Restart() {
        Frame::Reset();
        Preferences::Flush();
        Preferences::Reload();
    }
    /// Returns every section as it would be saved.
    static std::string All() {
        struct : FieldVisitor {
            std::string text;
            void Field(const char*, void* value, const Type& type) override {
                if (type.kind == Type::Kind::Pointer) text += Xml::Write(type.inner(value), *type.item) + "\n";
            }
        } each;
        Progress::instance().VisitFields(each);
        return std::move(each.text);
    }
};
