#include "game/places/scenery.h"
#include "engine/store/json_document.h"

#include <gtest/gtest.h>

TEST(Ground, CausewaysLieOverTheLake) {
    const Layout layout(JsonDocument{{"layout", "crystal"}});
    const Color water = layout.look->paints.at("water");
    const Vec3 causeway{-25, 0, -0.4f}, lake{-25, 0, -9};
    const auto isBlue = [&](Vec3 place) {
        const GroundVertex* nearest = nullptr;
        const auto meshes = Scenery::MakeGround(layout);
        for (const Mesh& mesh : meshes)
            for (const GroundVertex& vertex : mesh->ground)
                if (!nearest || Distance(vertex.position, place) < Distance(nearest->position, place)) nearest = &vertex;
        const uint8_t(&seen)[4] = nearest->edge > 0 ? nearest->inside : nearest->outside;
        return std::abs(seen[0] - int(std::lround(water.r * 255))) < 2 && std::abs(seen[2] - int(std::lround(water.b * 255))) < 2;
    };
    EXPECT_TRUE(isBlue(lake));
    EXPECT_FALSE(isBlue(causeway));
}
