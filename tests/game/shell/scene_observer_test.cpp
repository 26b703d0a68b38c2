#include "game/shell/scene_observer.h"

#include "game/ui/panel.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

namespace {
class Bar : public Tracked, public ITopBar {
public:
    void ExitPress() override {}
    void Show(bool) override { isShown = true; }
    void Hide() override { isShown = false; }
    void ReInit(bool) override {}
    void ReInitResources(bool) override {}
    void CheckVIP() override {}
    void HideKeys() override {}
    void MakeRoom(bool) override {}
    void ShowNoInternet() override {}
    IPanel& panelBoxesReminders() override { return *parts[0]; }
    IPanel& panelPremShopWithResources() override { return *parts[1]; }
    IPanel& panelTopLeft() override { return *parts[2]; }
    Event<>& onShow() override { return _told; }
    Event<>& onHide() override { return _told; }
    bool IsShowed() const override { return isShown; }

    bool isShown = false;
    Ref<Panel> parts[3];

private:
    Event<> _told;
};

class Screens : public IBaseUI {
public:
    IPanel* DailyBonus() override { return panels[0].Get(); }
    IPanel* WeeklyMissions() override { return panels[1].Get(); }
    IPanel* Settings() override { return panels[2].Get(); }
    IPanel* Credits() override { return panels[3].Get(); }
    ITopBar* TopPanelUI() override { return &bar; }

    Ref<Panel> panels[4];
    Bar bar;
};
}

TEST(SceneObserver, WhatOpensHidesWhatItWouldCover) {
    Play play("flat");
    Screens screens;
    std::string shown; // first letters: daily, weekly, settings, credits; reminders, shop, left
    const auto look = [&] {
        shown.clear();
        for (int i = 0; i < 4; ++i) shown += screens.panels[i]->IsShowed() ? "dwsc"[i] : '-';
        for (int i = 0; i < 3; ++i) shown += screens.bar.parts[i]->IsShowed() ? "RSL"[i] : '-';
        return shown;
    };
    for (auto& panel : screens.panels) panel = &play.Add<Panel>("panel");
    for (auto& part : screens.bar.parts) part = &play.Add<Panel>("part");
    Event<> onStateLobby;
    ArenaLobby_Observer observer(screens, onStateLobby);
    observer.Init();

    const auto open = [&](int panel) {
        for (auto& part : screens.bar.parts) part->Show();
        screens.panels[panel]->Show();
        return look();
    };
    EXPECT_EQ(open(0), "d----SL");
    EXPECT_EQ(open(1), "-w---SL") << "the day's bonus gives way";
    EXPECT_EQ(open(2), "-ws---L");
    EXPECT_EQ(open(3), "-w-c--L") << "the credits cover the settings";

    for (auto& part : screens.bar.parts) part->Show();
    onStateLobby();
    EXPECT_TRUE(screens.bar.IsShowed());
    EXPECT_EQ(look(), "-w-c--L");
}
