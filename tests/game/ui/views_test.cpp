#include "game/ui/panel.h"
#include "game/ui/states_controller.h"
#include "game/ui/views_manager.h"
#include "tests/engine/ui/page.h"

namespace {
ENUM(Slot, Empty, Filled, Waiting)
}

TEST(Views, ShowOneAndHideTheOthers) {
    Page screen("<Widget id='Empty'><Panel/></Widget><Widget id='Filled'><Panel/></Widget><Widget id='Waiting'><Panel/></Widget>");
    auto &empty = screen.Find<Panel>("Empty"), &filled = screen.Find<Panel>("Filled"), &waiting = screen.Find<Panel>("Waiting");
    const auto shown = [&] {
        std::string all;
        for (const Panel* panel : {&empty, &filled, &waiting}) all += panel->IsShowed() && panel->Object().IsActive() ? '1' : '0';
        return all;
    };

    EnumViewsManager<Slot> byCode;
    byCode.AddView(Slot::Empty, waiting);
    byCode.AddView(Slot::Empty, empty); // replaces the first view
    byCode.AddView(Slot::Filled, filled);
    Slot seen{};
    Subscription listener = filled.onShow().Add(filled, [&] { seen = byCode.CurrentViewType(); });
    byCode.SwitchTo(Slot::Empty);
    byCode.SwitchTo(Slot::Filled);
    EXPECT_EQ(shown(), "010");
    EXPECT_EQ(seen, Slot::Filled); // the type has changed before the view is shown
    listener.End();

    InspectorViewsManager<Slot, Panel> byScene;
    byScene._views._keyValuePairs = {{Slot::Empty, &empty}, {Slot::Filled, &filled}, {Slot::Waiting, &waiting}};
    listener = waiting.onShow().Add(waiting, [&] { seen = byScene.CurrentViewType(); });
    byScene.SwitchTo(Slot::Waiting);
    EXPECT_EQ(shown(), "001");
    EXPECT_EQ(seen, Slot::Empty); // here the type changes after the view is shown
    EXPECT_EQ(byScene.CurrentViewType(), Slot::Waiting);

    ViewsManager<IPanel> byClass;
    byClass.AddView(filled);
    byClass.AddView(waiting);
    EXPECT_EQ(&byClass.SwitchTo<Panel>(), &filled); // the first view of that class
    EXPECT_EQ(shown(), "010");
}

TEST(Views, SetOneAnimatorParameterAtATime) {
    Page screen("<Widget id='Slot'><Animator/></Widget>");
    auto& animator = screen.Find<Animator>("Slot");
    StatesController<Slot> slot({{Slot::Empty, std::make_shared<NoneAnimState>()},
                                 {Slot::Filled, std::make_shared<AnimState>("is_FILLED")},
                                 {Slot::Waiting, std::make_shared<AnimState>("is_WAIT_TO_TAKE")}});
    slot._animator = &animator;
    for (const Slot state : {Slot::Filled, Slot::Waiting, Slot::Empty}) {
        slot.DoState(state);
        EXPECT_EQ(animator.GetBool("is_FILLED"), state == Slot::Filled);
        EXPECT_EQ(animator.GetBool("is_WAIT_TO_TAKE"), state == Slot::Waiting);
    }
}
