#pragma once

#include "engine/render/particles.h"
#include "game/contracts/actors.h"
#include "game/places/level_layout.h"

/// A shallow river across the road. Cars splash through it.
class Ford : public Component {
public:
    std::vector<LevelLayout::Region> water;
    FIELDS_OF(Component)

protected:
    void OnStep() override;
    void OnDestroyed() override;

private:
    struct WadingCar {
        int car = 0;
        Ref<ParticleEffect> spray;
        bool isInWater = false;
    };
    bool IsInWater(const IActor& actor) const;
    void Wade(WadingCar& wader, Vec3 position, bool isInWater) const;

    std::vector<WadingCar> _waders;
    int _steps = 0;
};
