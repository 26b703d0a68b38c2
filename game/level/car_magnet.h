#pragma once

#include "engine/sound/sound.h"
#include "game/weapons/car_gadget.h"

/// Pulls nearby pickups toward the car: the nearer, the faster. Only works in campaign levels.
class Car_Magnet : public Car_Gadget {
public:
    void Init(const AbstractEquipmentUpgrade& upgrade, IEquipmentable& equipmentable) override;

    FIELDS_OF(Car_Gadget, MaxFrameToCheck, objSoundMagnet)

protected:
    void OnStep() override;

private:
    void Scan(Vec3 point);
    bool Move(Transform& pickup, Vec3 point) const;

    int MaxFrameToCheck = 11; // physics steps between two searches
    Ref<SceneObject> objSoundMagnet;
    float _distance = 0, _speed = 1;
    int _currentFrame = 1000;
    std::vector<Ref<Transform>> _transformsToMagnetMove;
};
