#include "engine/device/tracking.h"
#include "engine/scene/scene_reader.h"
#include "game/contracts/tutorial_state.h"
#include "game/data/progress/profile.h"
#include "game/tutorial/event_components.h"
#include "tests/game/started_game.h"

#include <gtest/gtest.h>

namespace {
constexpr const char* School = R"(<object id="School">
    <MapTutorial/>
    <object id="TutorialUI" use="tutorial/layer"/>
    <Canvas id="Desk">
        <Box id="First" use="ui/button"><CustomButton/></Box>
        <Box id="Second" use="ui/button" anchor="TL"><CustomButton/></Box>
        <Box id="Helper" use="ui/button" anchor="TC"/>
    </Canvas>
    <object id="Lesson">
        <MapPatternTutorial type="Map_StartLevel_A1"/>
        <AnaliticsEventOnCompletedPatternTutorial eventString="had"/>
        <AnaliticsEventOnSkippedPatternTutorial eventString="skipped" eventStringFA="lesson_skipped"/>
        <object id="StepFirst">
            <ClickButtonUIStageTutorial button="First" actionVisualSkipTutorial="ShowRight"/>
            <AnalyticsOnCompleteStageTutorial eventString="first" eventStringFA="lesson_first"/>
        </object>
        <object id="StepSecond">
            <ClickButtonUIStageTutorial button="Second"/>
            <ExcludeFromShadeOnRunStageTutorial objects="Helper"/>
        </object>
        <object id="StepLast">
            <WaitForHideUnboxingStageTutorial/>
        </object>
    </object>
</object>)";

std::string Sent() {
    std::string all;
    for (const auto& event : Tracking::TakeSent()) all += event.name + "/" + event.value + " ";
    return all;
}
}

TEST(LessonEvents, AreSentWhenTheirStepOrLessonIsCompletedOrSkipped) {
    for (const bool skips : {false, true}) {
        SCOPED_TRACE(skips);
        StartedGame play;
        Progress::tutorial().FindBy(AbstractPatternTutorial::PatternType::Map_StartLevel_A1)->isComplete = false;
        Tracking::TakeSent();
        Templates::Copy(*SceneReader::ReadTemplateText(School, "school"));
        play.Run(0.5f);
        ASSERT_TRUE(IsActiveTutorial());
        EXPECT_EQ(Sent(), "tutorial_05_level1_start/ ");
        const auto& ui = play.Find<TutorialUI>("TutorialUI");
        if (skips) {
            ui.ItemUISkipTutorial->onSkip();
            EXPECT_EQ(Sent(), "tutorial_flow_new/had tutorial_flow_new/skipped lesson_skipped/ ") << "the event of the completed lesson comes first";
            EXPECT_FALSE(IsActiveTutorial());
            continue;
        }
        EXPECT_FALSE(Pointers::Press("Helper"));
        play.Press("First");
        EXPECT_EQ(Sent(), "tutorial_flow_new/first lesson_first/ ");
        play.Run(1);
        EXPECT_TRUE(Pointers::Press("Helper"));
        play.Frames(2);
        play.Press("Second");
        EXPECT_EQ(Sent(), "");
        play.Frames(5);
        EXPECT_FALSE(ui.Shade->IsShowed());
        EXPECT_EQ(Sent(), "tutorial_flow_new/had ");
        EXPECT_EQ(play.Find<Widget>("Helper").lift, 0);
    }
}
