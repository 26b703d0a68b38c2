#pragma once

#include "engine/render/atmosphere.h"
#include "engine/ui/text_widget.h"
#include "game/cinematics/cinematic.h"
#include "game/cinematics/cinematic_car.h"

/// A boss before the player's nose: how it comes, or how it ends.
class CinematicBoss : public LevelCinematic {
public:
    void SetLevel(int pack, int level) override;
    void Init(std::function<void()> onCinematicEnd) override;

    FIELDS_OF(LevelCinematic, _boss, _light, _name)

private:
    Ref<CinematicCar> _boss;
    Ref<Atmosphere> _light;
    Ref<Text> _name;
    std::string _nameKey;
};

/// The boss held a car captive. The gator then goes ahead to the launch pad, where the map shows it next.
class Cinematic_ImprisonedCar : public LevelCinematic {
public:
    void SetLevel(int pack, int level) override;
    void Play(std::function<void()> onCinematicEnd) override;
    void Init(std::function<void()> onCinematicEnd) override;
    /// The gator's rocket starts all the same, only sooner.
    void Skip() override;
    void OnCinematicEnd() override;

    FIELDS_OF(LevelCinematic, _freed, _light, _name)

private:
    Ref<CinematicCar> _freed;
    Ref<Atmosphere> _light;
    Ref<Text> _name;
    std::string _nameKey;
    bool _isUnlockedGator = false;
};
