#include "engine/core/files.h"
#include "engine/core/random.h"
#include "engine/core/workers.h"
#include "engine/render/atmosphere.h"
#include "engine/scene/time.h"
#include "engine/sound/mixer.h"
#include "engine/sound/synth.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

#include <mutex>

/// Renders every sound of the game. Each is about as loud as its recipe says, and UI sounds are short.
TEST(Sounds, AreAsLoudAsTheirRecipesSay) {
    std::vector<std::pair<std::string, const Recipe*>> parts;
    for (const auto& [path, recipes] : Recipes::Get().All())
        for (const Recipe& recipe : recipes)
            if (!recipe.layers.empty()) parts.emplace_back(path, &recipe);
    ASSERT_GT(parts.size(), 270u);
    std::mutex mutex;
    std::string wrong;
    Workers::ForEach(int(parts.size()), [&](int i) {
        const auto& [path, recipe] = parts[size_t(i)];
        const Synth::Sound sound = Synth::Render(*recipe, 5);
        std::vector<float> mono;
        for (size_t s = 0; s < sound.samples.size(); s += size_t(sound.channels)) mono.push_back(float(sound.samples[s]) / 32768);
        const float loudness = Synth::Loudness(mono);
        const bool isLong = path.starts_with("event:/UI") && recipe->loop == 0 && sound.Seconds() > 3;
        if (std::abs(loudness - recipe->level) > 3.5f || isLong) {
            const std::lock_guard lock(mutex);
            wrong += path + " " + std::to_string(loudness) + " instead of " + std::to_string(recipe->level) + ", " + std::to_string(sound.Seconds()) +
                     " s\n";
        }
    });
    EXPECT_EQ(wrong, "");
}

TEST(Sounds, MusicTiersHaveTheSameLength) {
    const auto tiers = Synth::RenderScore(Recipes::Get().Find("event:/Music/Levels/prowl")->front());
    ASSERT_GE(tiers.size(), 2u);
    for (const auto& tier : tiers) {
        EXPECT_EQ(tier.samples.size(), tiers[0].samples.size());
        EXPECT_EQ(tier.channels, 2);
    }
    EXPECT_GT(tiers[0].Seconds(), 10);
}

TEST(Sounds, EveryMusicTierGetsPlayed) {
    for (const auto& [path, recipes] : Recipes::Get().All())
        for (const Recipe& recipe : recipes) {
            if (!recipe.score || recipe.loop <= 0) continue;
            float joining = 0;
            for (const LiveParameter& live : recipe.live) joining += live.tiers.At(1);
            EXPECT_EQ(joining, std::ranges::max(recipe.score->tracks, {}, &Track::tier).tier) << path;
        }
}

TEST(Sounds, NotesAboveNineAreLetters) {
    const Recipes recipes(R"({"sounds": {
        "event:/UI/digits": {"score": {"tracks": [{"ins": "box", "oct": 5, "a": "8912"}]}},
        "event:/UI/letters": {"score": {"tracks": [{"ins": "box", "oct": 5, "a": "AB12"}]}},
        "event:/UI/below": {"score": {"tracks": [{"ins": "box", "oct": 6, "a": "12ab"}]}}}})");
    const auto render = [&](const char* path) { return Synth::RenderScore(recipes.Find(path)->front()).front().samples; };
    EXPECT_EQ(render("event:/UI/digits"), render("event:/UI/letters"));
    EXPECT_EQ(render("event:/UI/digits"), render("event:/UI/below"));
}

TEST(Sounds, AnErrorDropsOnlyTheSoundThatHasIt) {
    const Recipes recipes(R"({"sounds": {
        "event:/UI/good": {"layers": [{}]},
        "event:/UI/without_a_body": {"layers": [{"body": ["gone", 100]}]},
        "event:/UI/like_nothing": {"like": "UI/gone"},
        "event:/UI/too_many_takes": {"layers": [{}], "takes": 4294967297},
        "event:/UI/also_good": {"like": "UI/good"}}})");
    std::string found;
    for (const auto& [path, parts] : recipes.All()) found += path + " ";
    EXPECT_EQ(found, "event:/UI/also_good event:/UI/good ");
}

namespace {
/// Plays sounds through the whole mixer, on virtual time, and measures its output.
class Hearing : public testing::Test {
protected:
    struct Heard {
        float left = 0, right = 0; // peaks, 0 when silent
    };

    Hearing() {
        light.SetActive(false); // its `Atmosphere` would play ambient sound all the time
        EXPECT_TRUE(mixer.Start(true));
        Workers::Finish();
    }
    ~Hearing() override { mixer.Stop(); }
    SoundEmitter& Make(const char* event, Vec3 where = {}) {
        auto& emitter = play.Add<SoundEmitter>("emitter", where);
        emitter.SetEvent(event);
        Workers::Finish();
        play.Frames();
        return emitter;
    }
    Heard Hear(float seconds = 0.4f) {
        Heard heard;
        for (int frame = 0; frame < int(seconds * 60); ++frame) {
            play.Frames();
            const std::vector<float> samples = mixer.ReadSamples(1.0f / 60);
            for (size_t i = 0; i < samples.size(); i += 2) {
                heard.left = std::max(heard.left, std::abs(samples[i]));
                heard.right = std::max(heard.right, std::abs(samples[i + 1]));
            }
        }
        return heard;
    }
    float HearAfter(float seconds, float length = 0.4f) {
        Hear(seconds);
        return Hear(length).left;
    }
    Heard Bang(Vec3 where) {
        Sound::PlayOnce("event:/Explosions/exp1", where);
        const Heard heard = Hear();
        Hear(2); // until the sound is over
        return heard;
    }

    Play play;
    SceneObject& light = play.Find("Light");
    Transform& ears = play.Add<SoundListener>("ears").GetTransform();
    Mixer& mixer = Mixer::Get();
};
}

TEST_F(Hearing, CachedSoundsOfOldRecipesAreDeleted) {
    const auto old = Files::Cache() / "sounds" / "old";
    std::filesystem::create_directories(old);
    mixer.Stop();
    ASSERT_TRUE(mixer.Start(true));
    Workers::Finish();
    EXPECT_FALSE(std::filesystem::exists(old));
}

TEST_F(Hearing, SoundsArePannedAndFadeWithDistance) {
    EXPECT_EQ(Hear().left, 0);
    const Heard left = Bang({-8, 0, 0}), right = Bang({8, 0, 0}), far = Bang({-16, 0, 0});
    EXPECT_GT(left.left, 2 * left.right);
    EXPECT_GT(right.right, 2 * right.left);
    EXPECT_LT(far.left, 0.8f * left.left);
    EXPECT_EQ(Bang({-500, 0, 0}).left, 0);
    Random::Seed(1);
    const float next = Random::Value();
    Random::Seed(1);
    Bang({});
    EXPECT_EQ(Random::Value(), next) << "sounds don't use the game's random numbers";
}

TEST_F(Hearing, RubiesInARowRiseInPitchThenAlternate) {
    std::vector<float> notes; // in semitones
    for (int ruby = 0; ruby < 14; ++ruby) {
        Sound::PlayOnce("event:/UI/Pickups/ruby");
        play.Frames();
        const std::vector<float> samples = mixer.ReadSamples(0.5f);
        int crossings = 0;
        size_t i = 2, first = 0;
        for (; i < samples.size() && crossings < 60; i += 2)
            if (samples[i] * samples[i - 2] < 0 && ++crossings == 11) first = i; // the pitch is steady by then
        notes.push_back(-12 * std::log2(float(i - first)));
        Hear(0.5f);
    }
    for (size_t i = 1; i < 10; ++i) EXPECT_GT(notes[i], notes[i - 1] + 0.5f) << i;
    for (size_t i = 10; i < notes.size(); ++i) EXPECT_NEAR(notes[i], notes[i - 2], 0.3f) << i;
}

TEST_F(Hearing, ALoopContinuesWhileInaudibleAndEndsWithItsObject) {
    auto& engine = Make("event:/Actors/Player/beetle/engine");
    engine.Play();
    EXPECT_GT(Hear().left, 0.01f);
    Time::SetScale(0); // the engine is silent while the game is paused
    EXPECT_EQ(HearAfter(0.1f), 0);
    Time::SetScale(1);
    EXPECT_GT(Hear().left, 0.01f);
    const float before = Hear(1).left;
    Sound::SetBusVolume("bus:/UI", 0.001f); // almost inaudible, but other sounds still get quieter for it
    Sound::PlayOnce("event:/UI/mission_done");
    EXPECT_LT(HearAfter(0.1f, 0.2f), 0.75f * before);
    Sound::SetBusVolume("bus:/UI", 1);
    Hear(1);
    ears.SetPosition({500, 0, 0});
    EXPECT_EQ(HearAfter(0.1f), 0) << "too far away";
    ears.SetPosition({});
    EXPECT_GT(Hear().left, 0.01f);
    Sound::SetBusVolume("bus:/SFX", 0);
    EXPECT_EQ(HearAfter(0.1f), 0);
    Sound::SetBusVolume("bus:/SFX", 1);
    EXPECT_GT(Hear().left, 0.01f);
    engine.Object().Destroy();
    EXPECT_EQ(HearAfter(0.2f), 0);
}

TEST_F(Hearing, AmbiencePlaysWhileTheLightIsActive) {
    light.SetActive(true);
    Hear(0.1f);
    Workers::Finish(); // ambience is rendered on demand
    const Heard place = Hear();
    EXPECT_GT(std::min(place.left, place.right), 0.001f);
    light.Get<Atmosphere>()->SetPlace("Boss1"); // as in a cut scene
    EXPECT_GT(Hear().left, 0.001f) << "the ambience of the place behind the cut scene goes on";
    light.SetActive(false);
    EXPECT_EQ(HearAfter(0.2f), 0);
}

TEST_F(Hearing, ReverbPausesWhileTheAppIsSuspended) {
    light.SetActive(true);
    Hear(0.1f);
    Workers::Finish();
    Hear();
    Sound::PlayOnce("event:/Explosions/exp1", Vec3{});
    Hear(0.2f);
    Sound::Suspend(true);
    EXPECT_EQ(HearAfter(0.1f), 0);
    Sound::Suspend(false);
    EXPECT_GT(Hear().left, 0.01f);
}

TEST_F(Hearing, ResumingPlaysNothingOfAPausedFight) {
    Make("event:/Actors/Player/beetle/engine").Play();
    EXPECT_GT(Hear().left, 0.01f);
    Sound::PlayOnce("event:/UI/shout_maniac");
    EXPECT_GT(Hear(0.1f).left, 0.1f);
    Time::SetScale(0); // paused, and no frame runs before the app is suspended
    Sound::Suspend(true);
    mixer.ReadSamples(0.1f);
    Sound::Suspend(false);
    EXPECT_EQ(std::ranges::max(mixer.ReadSamples(0.1f)), 0);
    Time::SetScale(1);
    EXPECT_GT(Hear().left, 0.01f);
}

TEST_F(Hearing, ASoundCanBePausedResumedAndCut) {
    auto& clip = Make("event:/UI/win");
    clip.Play();
    EXPECT_GT(Hear(0.3f).left, 0.01f);
    clip.SetHalted(true);
    EXPECT_EQ(HearAfter(0.1f, 5), 0);
    EXPECT_TRUE(clip.IsSounding());
    clip.SetHalted(false);
    EXPECT_GT(Hear(0.3f).left, 0.01f);
    EXPECT_TRUE(clip.IsSounding());
    clip.Cut();
    EXPECT_EQ(HearAfter(0.2f), 0);
    EXPECT_FALSE(clip.IsSounding());
    clip.Play();
    Hear(6);
    EXPECT_FALSE(clip.IsSounding());
}

TEST_F(Hearing, OfTooManyEqualLoopsTheNearestAreHeard) {
    std::vector<SoundEmitter*> puddles;
    for (const float x : {-40, -39, -38, 40, 39, 38}) puddles.push_back(&Make("event:/Objects/Traps/poison", {x, 0, 0}));
    for (SoundEmitter* puddle : puddles) puddle->Play();
    for (const float x : {-35, 35, -35}) {
        ears.SetPosition({x, 0, 0});
        EXPECT_GT(HearAfter(0.2f, 2), 0.005f) << x;
    }
}

TEST_F(Hearing, MusicGetsQuieterForAnAudibleRadio) {
    auto &radio = Make("event:/Ambience/radio"), &music = Make("event:/Music/garage");
    radio.Play();
    const auto hearFrom = [&](float x) {
        ears.SetPosition({x, 0, 0});
        return HearAfter(0.2f, 2);
    };
    EXPECT_GT(hearFrom(4), 2 * hearFrom(30)) << "the radio fades with distance although it's stereo";
    music.Play();
    hearFrom(0);
    Time::SetScale(0);
    const float halted = HearAfter(1, 3);
    Time::SetScale(1);
    Sound::SetBusVolume("bus:/SFX", 0);
    const float off = HearAfter(1, 3);
    Sound::SetBusVolume("bus:/SFX", 1);
    radio.Object().Destroy();
    EXPECT_GT(std::min(halted, off), 0.5f * HearAfter(1, 3));
    music.Stop();
    Hear(0.5f);
    EXPECT_FALSE(mixer.Bank().Find(music.Event())->IsReady()) << "stopped music should be unloaded";
}

TEST_F(Hearing, HandlesMoreSoundsThanVoices) {
    for (int i = 0; i < 200; ++i) {
        Sound::PlayOnce("event:/UI/ui_press");
        for (const char* each : {"event:/Explosions/exp1", "event:/Explosions/exp2", "event:/Objects/Break/wood"})
            Sound::PlayOnce(each, Vec3{float(i % 30), 0, 0});
        Hear(0.05f);
    }
    mixer.Stop();
    Sound::PlayOnce("event:/UI/ui_press");
    play.Frames();
}

TEST(Sounds, PlayedSoundsAreRecordedWithoutADevice) {
    Sound::TakePlayed();
    Sound::PlayOnce("event:/UI/ui_press");
    EXPECT_EQ(Sound::TakePlayed(), (std::vector<std::string>{"event:/UI/ui_press"}));
}
