#pragma once

#include "engine/render/atmosphere.h"
#include "engine/ui/text_widget.h"
#include "game/cinematics/cinematic.h"
#include "game/cinematics/cinematic_car.h"

/// The cut scene of a boss's arrival or defeat. The player's car appears in it, too.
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

/// The cut scene in which a boss's captive car is freed. One of these cars, the Gator, then flies ahead to the launch pad, which the
/// map shows next.
class Cinematic_ImprisonedCar : public LevelCinematic {
public:
    void SetLevel(int pack, int level) override;
    void Play(std::function<void()> onCinematicEnd) override;
    void Init(std::function<void()> onCinematicEnd) override;
    /// Ends the scene, or skips to the end of the Gator's flight.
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
