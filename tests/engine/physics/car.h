#pragma once

#include "engine/physics/body.h"
#include "engine/physics/collider.h"

/// Creates a car like those of the game's templates, but with nothing except its body: a hull shaped like a sled.
inline Body& MakeCar(Vec3 position, int layer = 8) {
    SceneObject& car = SceneObject::Create("car");
    car.SetLayer(layer);
    car.GetTransform().SetPosition(position);
    std::vector<Vec3> skid;
    for (const Vec3 corner : {Vec3{0.38f, 0, 0.75f}, {0.5f, 0.15f, 1.2f}, {0.5f, 0.45f, 1.2f}, {0.4f, 0.6f, 0.7f}})
        for (const float x : {-corner.x, corner.x})
            for (const float z : {-corner.z, corner.z}) skid.push_back({x, corner.y, z});
    auto& hull = car.Add<HullCollider>();
    hull.SetPoints(std::move(skid));
    hull.SetFriction(0.3f);
    auto& body = car.Add<Body>();
    body.SetMass(20);
    body.SetDrag(2);
    body.SetAngularDrag(3);
    body.SetCenterOfMass({0, 0.15f, 0});
    body.SetCanSleep(false);
    return body;
}
