#pragma once

#include "game/actors/actor.h"
#include "game/contracts/fight.h"
#include "game/contracts/game_states.h"
#include "game/shell/game.h"
#include "tests/play/play.h"

/// Something to shoot at: a box with hit points.
class Dummy : public Actor {
public:
    ActorType CurrentActorType() const override { return type; }
    float RadiusBody() const override { return 0.5f; }
    ActorType type = ActorType::Player;
    FIELDS_OF(Actor)
};

/// A fight on open ground, with dummies as its actors.
class ShootingRange : public Play, public Tracked, public AbstractFight {
public:
    ShootingRange() {
        OpenFight();
        BeginPlay();
        Game::OnStateChange(Game::GameState::Level);
    }

    Dummy& Put(std::string name, Vec3 position, Teams team = Teams::Team_2) {
        auto& dummy = Add<Dummy>(std::move(name), position);
        dummy.Object().SetLayer(9);
        dummy.Object().Add<BoxCollider>();
        dummy.SetTeam(team);
        _dummies.push_back(&dummy);
        return dummy;
    }
    ActorList GetActors() const override {
        ActorList actors;
        for (const auto& dummy : _dummies)
            if (dummy) actors.push_back(dummy.Get());
        return actors;
    }

private:
    std::vector<Ref<Dummy>> _dummies;
};
