#pragma once

#include "engine/ui/text_widget.h"
#include "game/level/game_play_player_model.h"
#include "game/ui/user_views.h"

class SoundEmitter;

/// Shows the seconds until a team's wrecked car respawns.
class HUD_PVP_Player_Revive : public Component {
public:
    void ShowRevive(float time);
    FIELDS_OF(Component, _txtRevive, _imgFillProgress, _objShadow)

private:
    Routine Count(float time);

    Ref<Text> _txtRevive;
    Ref<Image> _imgFillProgress; // optional
    Ref<SceneObject> _objShadow; // optional
    RoutineHandle _counting;
};

/// The bar of one driver in an arena match. Only the leader's bar is wide enough to show a name.
class HUD_Player : public Component {
public:
    void SetModel(std::shared_ptr<GamePlayPlayerModel> model, Teams myTeam);
    void UpdateKills();
    void UpdateVisual(bool isFirst);
    int GetKils() const { return _model ? _model->Kills : 0; }
    bool IsPlayer() const { return _isPlayer; }

    FIELDS_OF(Component, _userPanel, _face, _txtKills, _txtPlace, _plate, _hudPvpPlayerRevive, _colorPlayer, _colorEnemy, _widthOfFirst)

private:
    Ref<UserPanel> _userPanel;
    Ref<Image> _face; // picture of the team's car
    Ref<Text> _txtKills, _txtPlace;
    Ref<Box> _plate;
    Ref<HUD_PVP_Player_Revive> _hudPvpPlayerRevive;
    Color _colorPlayer, _colorEnemy;
    float _widthOfFirst = 500, _width = 0;
    std::shared_ptr<GamePlayPlayerModel> _model;
    bool _isPlayer = false;
};

/// One kill in the journal: who wrecked whom with what. Destroys itself after a while.
class HUD_Arena_Journal_Item : public Component {
public:
    CLASS_ENUM(VariableKillerAndKilled, PlayerEnemy, TeammateEnemy, EnemyEnemy, EnemyPlayer, EnemyTeammate, SuicidePlayer, SuicideTeammate,
               SuicideEnemy)
    void Init(const std::string& nameKiller, const std::string& nameKilled, VariableKillerAndKilled whoKiller, EquipmentType type);
    void AnimatorEventDestroyItem() { Object().Destroy(); }

    FIELDS_OF(Component, _colorPlayer, _colorEnemy, _colorTeammate, _txtNameKiller, _txtNameKilled, _icoMurderWeapon, _animatorShow)
    METHODS_OF(Component, AnimatorEventDestroyItem)

private:
    Color _colorPlayer, _colorEnemy, _colorTeammate;
    Ref<Text> _txtNameKiller, _txtNameKilled;
    Ref<Image> _icoMurderWeapon;
    Ref<Animator> _animatorShow;
};

/// The latest kills of the match, newest on top.
class HUD_Arena_Journal : public Component {
public:
    void AddNewItem(const std::string& nameKiller, const std::string& nameKilled, HUD_Arena_Journal_Item::VariableKillerAndKilled whoKiller,
                    EquipmentType type);
    FIELDS_OF(Component, _journalItem)

private:
    Ref<HUD_Arena_Journal_Item> _journalItem; // copied for each kill
};

/// The HUD of an arena match: teams sorted by kills, time left, latest kills.
class HUD_PVP : public Panel {
public:
    struct Model {
        std::vector<std::shared_ptr<GamePlayPlayerModel>> gamePlayPlayerModels;
    };
    void Show() override;
    void Hide() override;
    void SetModel(Model model);
    void UpdateVisual();
    void SetTimeLeft(const std::string& time) { _txtTimeLeft->SetText(time); }
    /// Turns the clock yellow.
    void SetLastSeconds();
    void SetEndingAnim();
    /// Silences the clock and hides the countdown to the player's respawn.
    void End();
    /// Sorts the bars by kills.
    void SetLeader(Teams team);

    Teams MyTeams{};
    Ref<HUD_Arena_Journal> hudArenaJournal;
    FIELDS_OF(Panel, _txtTimeLeft, _animatorTimeLeft, _players, hudArenaJournal, _endingSound, _ownWreck)

private:
    Ref<Text> _txtTimeLeft;
    Ref<Animator> _animatorTimeLeft;
    Ref<SoundEmitter> _endingSound;
    Ref<HUD_PVP_Player_Revive> _ownWreck;  // in large letters: the number beside the bar is easy to miss
    std::vector<Ref<HUD_Player>> _players; // the first one is authored, the others are copies
    Model _model;
};
