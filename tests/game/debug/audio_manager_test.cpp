#include "engine/core/log.h"
#include "engine/core/workers.h"
#include "engine/sound/mixer.h"
#include "game/debug/audio_manager.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {
/// Mixes sounds into memory instead of playing them.
class Clips : public testing::Test {
protected:
    Clips() {
        _play.Find("Light").SetActive(false); // its `Atmosphere` would play ambient sound
        EXPECT_TRUE(Mixer::Get().Start(true));
    }
    ~Clips() override { Mixer::Get().Stop(); }

    static AudioManager& Audio() { return AudioManager::instance(); }
    /// Runs the game and returns the highest peak of its sound.
    float Hear(float seconds) {
        float loudest = 0;
        for (int frame = 0; frame < int(seconds * 60); ++frame) {
            _play.Frames();
            Workers::Finish();
            for (const float sample : Mixer::Get().ReadSamples(1.0f / 60)) loudest = std::max(loudest, std::abs(sample));
        }
        return loudest;
    }

private:
    Play _play;
};
}

TEST_F(Clips, PlayAloneOrOverlappingAndContinueAfterAPause) {
    EXPECT_EQ(Audio().Play("sounds/win.wav", 1, false, false), "win");
    EXPECT_EQ(Audio().Play("win", 1, false, false), std::nullopt) << "already playing";
    EXPECT_EQ(Audio().Play("win", 1, false, true), "win");
    EXPECT_GT(Hear(0.3f), 0.01f);

    Audio().Pause();
    EXPECT_FALSE(Audio().IsPaused()) << "takes effect in the next frame";
    Hear(0.1f);
    EXPECT_TRUE(Audio().IsPaused());
    EXPECT_EQ(Hear(5), 0);
    EXPECT_TRUE(Audio().IsSoundPlaying("win"));
    Audio().Resume();
    Hear(0.1f);
    EXPECT_GT(Hear(0.3f), 0.01f);

    Audio().Stop("win");
    Hear(0.2f);
    EXPECT_EQ(Hear(0.3f), 0);
    EXPECT_FALSE(Audio().IsSoundPlaying("win"));

    Audio().Play("ui_press", 1, false, false);
    EXPECT_GT(Hear(3), 0.01f);
    EXPECT_FALSE(Audio().IsSoundPlaying("ui_press")) << "played to its end";
    EXPECT_EQ(Audio().Play("ui_press", 1, true, false), "ui_press");
    Hear(3);
    EXPECT_GT(Hear(3), 0.01f) << "repeats";
    Audio().SetSoundEnabled(false);
    Hear(0.2f);
    EXPECT_EQ(Hear(3), 0);
    EXPECT_EQ(Audio().Play("win", 1, false, true), std::nullopt);
}

TEST_F(Clips, BackgroundMusicCanBePausedAndReplaced) {
    Audio().PlayBackgroundMusic("map");
    EXPECT_GT(Hear(2), 0.01f);
    Audio().PauseBackgroundMusic();
    Hear(0.2f);
    EXPECT_TRUE(Audio().IsBackgroundPaused());
    EXPECT_EQ(Hear(1), 0);
    Audio().PlayBackgroundMusic("win"); // doesn't loop
    Hear(0.3f);
    Audio().PauseBackgroundMusic();
    Hear(0.1f);
    Sound::TakePlayed();
    Audio().ResumeBackgroundMusic();
    EXPECT_GT(Hear(0.3f), 0.01f);
    EXPECT_TRUE(Sound::TakePlayed().empty()) << "continues instead of starting again";
    Audio().PlayBackgroundMusic("garage");
    EXPECT_GT(Hear(2), 0.01f);
    EXPECT_FALSE(Audio().IsBackgroundPaused());
    Audio().StopBackgroundMusic();
    Hear(0.3f);
    EXPECT_EQ(Hear(1), 0);

    EXPECT_EQ(Audio().Play("nothing", 1, false, false), "");
    EXPECT_TRUE(Log::Contains(Log::Level::Warning, "nothing was not found. Check the file"));
}
