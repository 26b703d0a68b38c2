#include "game/foundation/sound_events.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

namespace {
/// Adds a component that controls the emitter, connected as a template file would do it.
template<class T> T& Wired(SoundEmitter& emitter) {
    struct Wire : FieldVisitor {
        SoundEmitter* emitter;
        void Field(const char* name, void* value, const Type&) override {
            if (std::string_view(name) == "studioEventEmitter") *static_cast<Ref<SoundEmitter>*>(value) = emitter;
        }
    } wire;
    wire.emitter = &emitter;
    T& component = emitter.Object().Add<T>();
    component.VisitAllFields(wire);
    return component;
}
}

TEST(SoundEvents, AParameterChangesGraduallyOrAtOnce) {
    Play play;
    auto& emitter = play.Add<SoundEmitter>("saw");
    auto& controller = Wired<StudioEventEmitterController>(emitter);
    controller.StartChangingParamToVal(1);
    play.Run(0.25f);
    EXPECT_NEAR(emitter.Parameter("is_ON"), 0.5f, 0.04f);
    play.Run(0.3f);
    EXPECT_EQ(emitter.Parameter("is_ON"), 1);
    controller.SetParamVal(0.7f);
    controller.StartChangingParamToVal(1);
    play.Frames(1);
    EXPECT_EQ(emitter.Parameter("is_ON"), 1) << "changes of up to half the range are immediate";
}

TEST(SoundEvents, TheRadioHasInterferenceNowAndThen) {
    Play play;
    auto& emitter = play.Add<SoundEmitter>("radio");
    Wired<RadioSoundInterference>(emitter);
    int clear = 0, disturbed = 0;
    for (int frame = 0; frame < 60 * 60; ++frame) {
        play.Frames();
        const float level = emitter.Parameter("inteference_lvl");
        ASSERT_TRUE(level >= 0 && level <= 1);
        ++(level == 0 ? clear : disturbed);
    }
    EXPECT_GT(clear, 600);
    EXPECT_GT(disturbed, 600);
}
