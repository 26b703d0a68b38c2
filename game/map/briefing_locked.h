#pragma once

#include "game/data/config/block_levels.h"
#include "game/map/briefing.h"

/// The briefing of a closed level: shows which stars, keys or resources the player needs to open it.
class BrieffingViewLocked : public AbsctractBrieffingView {
public:
    BrieffingViewType Type() const override { return BrieffingViewType::Locked; }
    void SetModel(std::shared_ptr<AbstractBrieffingModel> model) override;
    std::string GetCaption() override;

    /// Clears the road if the player can pay for it. Otherwise highlights what is missing.
    void RepairStackOnRoad();
    void Keys_Use_Press();
    /// Turns the globe to a level where stars can still be won.
    void Stars_GoTo_Press();
    void Stack_GoTo_Press();
    void Remind() override;

    FIELDS_OF(AbsctractBrieffingView, Stars_Panel, Stars_Animator, Stars_Count_Text, Stars_GoTo, Keys_Panel, GoldKeyGO, GoldKeyTextGO, SilverKeyGO,
              SilverKeyTextGO, Keys_Use, Stack_Panel, Stack_Animator, Stack_Description, CurencyAlloy_Animarot, CurencyChems_Animarot,
              CurencyElectronics_Animarot, CurencyEnergycell_Animarot, CurencyRuby_Animarot, CurencyStars_Animator, ButtonRepair)
    METHODS_OF(AbsctractBrieffingView, Stack_GoTo_Press)

protected:
    void OnCreated() override;

private:
    using Resource = BlockLevels::BlockLevel::ResourceToUnlock;

    // Each of these shows one requirement of the level and returns whether it is met.
    bool SetStars();
    bool SetKeys();
    bool SetRoad();
    void ReInit_SpecOffer_UnlockBlockedLevel();
    Routine CloseRoadGroup();
    void Refill();
    Animator& GroupOf(Resource::ResourceTypeToUnlock type) const;

    std::shared_ptr<AbstractBrieffingModel> _model;
    const LevelsConfig::LevelClass* _currentShowedLevelInfo = nullptr; // config rows live as long as the program

    Ref<SceneObject> Stars_Panel;
    Ref<Animator> Stars_Animator;
    Ref<Text> Stars_Count_Text;
    Ref<Button> Stars_GoTo;
    Ref<SceneObject> Keys_Panel, GoldKeyGO, GoldKeyTextGO, SilverKeyGO, SilverKeyTextGO;
    Ref<Button> Keys_Use;
    Ref<SceneObject> Stack_Panel;
    Ref<Animator> Stack_Animator;
    Ref<Text> Stack_Description;
    Ref<Animator> CurencyAlloy_Animarot, CurencyChems_Animarot, CurencyElectronics_Animarot, CurencyEnergycell_Animarot, CurencyRuby_Animarot,
        CurencyStars_Animator;
    Ref<Button> ButtonRepair;
};
