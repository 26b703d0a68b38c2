#include "engine/render/effort.h"

#include <gtest/gtest.h>

TEST(Effort, GivesWayToWhatThePictureCostsAndToNoSlowScreen) {
    static constexpr struct {
        const char* what;
        float cost, screen; // seconds, of a whole picture and between two that the screen takes
        bool isSmooth;
        float scale;
    } cases[] = {
        {"a fast card", 0.005f, 1 / 60.0f, true, 1},
        {"a slow screen", 0.012f, 1 / 30.0f, true, 1},
        {"a hidden window", 0.012f, 1, true, 1},
        {"a card that is a little late", 0.018f, 1 / 60.0f, false, 1},
        {"a card that is much too late", 0.025f, 1 / 60.0f, false, 0.85f},
    };
    for (const auto& [what, cost, screen, isSmooth, scale] : cases) {
        Effort effort(0, 60, true);
        for (float time = 0; time < 30;) {
            const float picture = cost * effort.Scale() * effort.Scale() * (effort.IsSmooth() ? 1 : 0.8f), frame = std::max(picture, screen);
            effort.Judge(picture, frame);
            time += frame;
        }
        EXPECT_EQ(effort.IsSmooth(), isSmooth) << what;
        EXPECT_EQ(effort.Scale(), scale) << what;
    }
}
