#pragma once

#include "engine/navigation/navigation.h"
#include "game/ai/drives.h"
#include "game/contracts/game_states.h"
#include "game/level/abstract_level_controller.h"
#include "game/level/factories.h"
#include "game/shell/game.h"
#include "tests/play/play.h"

/// Records the weapon of each of the killer's kills that counts for weekly missions.
template<class Killer> void NoteKills(Killer& killer, std::vector<EquipmentType>& kills) {
    Fight::onKill().Add(killer, [&](const Fight::Kill& kill) {
        if (kill.hit.weapon.owner == &killer && kill.hit.weapon.countsForWeek) kills.push_back(kill.hit.weapon.type);
    });
}

/// A fight on flat ground, without a level's missions.
class Brawl : public Play, public Tracked, public AbstractFight {
public:
    Brawl() {
        Game::OnStateChange(Game::GameState::Level);
        using Level = AbstractLevelController;
        Level::AliensFactory = std::make_shared<::AliensFactory>();
        Level::PlayersFactory = std::make_shared<::PlayersFactory>();
        Level::CivilFactory = std::make_shared<::CivilFactory>();
        OpenFight();
        BeginPlay();
        Navigation::BakeScene(1u << 13, 1u << 11);
    }
    ~Brawl() { Navigation::Clear(); }
    using AbstractFight::EndPlay;

    ActorList GetActors() const override {
        ActorList actors;
        for (auto* car : AbstractLevelController::AliensFactory->GetAll()) actors.push_back(car);
        for (auto* car : AbstractLevelController::PlayersFactory->GetAll()) actors.push_back(car);
        return actors;
    }
    Car_Enemy* CreateEnemyByType(Pool::Enemy type, Vec3 position, const Quat& rotation) override {
        return AbstractLevelController::AliensFactory->CreateEnemyByType(type, position, rotation);
    }

    /// Creates the player's car: a parked beetle with 1000 hit points.
    Car_Player& PutPlayer(Vec3 position, float yaw = 0) {
        auto& car = Make<Car_Player>("cars/beetle", position, yaw);
        car.SetTeam(Teams::Team_1);
        car.HP_StartPoints = 1000;
        AbstractLevelController::PlayersFactory->OnCreate(car);
        car.Init();
        car.Stop();
        AbstractLevelController::AliensFactory->Init({}, &car);
        return car;
    }
    template<class T> T& PutEnemy(std::string_view path, Vec3 position, float yaw = 0) {
        auto& car = Make<T>(path, position, yaw);
        car.Object().SetActive(true);
        AbstractLevelController::AliensFactory->AddEnemy(car, false);
        return car;
    }
};
