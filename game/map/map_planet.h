#pragma once

#include "engine/animation/animator.h"
#include "engine/render/model.h"
#include "engine/ui/controls.h"
#include "engine/ui/focus.h"
#include "engine/ui/world_text.h"
#include "game/data/progress/levels.h"
#include "game/map/map_buildings.h"

#include <functional>
#include <vector>

class MapCameraRotator;

/// A star in front of a level.
class MapLevelStar : public Component {
public:
    /// `isNew`: the star was just won and is animated.
    void Show(bool isOn, bool isNew);
    FIELDS_OF(Component, _model, _animator)

private:
    Ref<Model> _model;
    Ref<Animator> _animator;
};

/// A ship of the invaders over a country that is still closed. It leaves when the country opens.
class Map_UFOBlock : public Component {
public:
    /// Whether the country is open but the player hasn't seen the ship leave yet.
    bool IsDue() const;
    void FlyAway() { _animator->SetBool("is_AWAY", true); }
    /// Hides the ship, and notes in the saved game that it has left.
    void RemoveForGood();
    class Map_Level_Item& Level() const;

    FIELDS_OF(Component, ID, _animator)

protected:
    void OnCreated() override;

private:
    int ID = 0;
    Ref<Animator> _animator;
};

/// A car that waits on the map until the player owns it.
class Map_CarStanding : public Component {
public:
    FIELDS_OF(Component, ID, _place)

protected:
    void OnCreated() override;

private:
    int ID = 0;
    Vec2 _place;
};

/// A level on the globe. Its object sits at the globe's center, rotated so that its children appear at the right place on the
/// surface.
class Map_Level_Item : public Component, public IFocusPlace {
public:
    CLASS_ENUM(AnimFallRocketPartType, fall_01, fall_02, fall_03, fall_04)

    Event<> onClick;

    void Click() { onClick(); }
    /// Updates the level's appearance from the saved game.
    void ReInit();
    /// Colors the level; the last one played is highlighted.
    void Paint();
    void SetLevelNext_Animator();
    /// Shakes, to show that the level can't be chosen yet.
    void ShowRefused();
    /// Drops the rocket part that belongs to this level.
    void PlayAnimFallRocketPart(AnimFallRocketPartType type);

    int Pack = 1, Level = 1;
    bool IsLocked() const { return _isLocked; }
    Vec3 Top() const { return _base->Position(); } ///< position of the level's base on the globe
    std::optional<Rect> FocusPlace() const override;
    Transform& CarConnector() const { return *_carConnector; }
    Transform& BoxConnector() const { return *_boxConnector; }
    const std::string& Caption() const { return _name->text; }

    FIELDS_OF(Component, Pack, Level, _place, _base, _rim, _face, _horns, _name, _stars, _carConnector, _boxConnector, _rocketPartConnector,
              LevelNext_Animator, animatorRocket, rocketArt)

protected:
    void OnCreated() override;
    void OnEnabled() override;

private:
    void SetStars();
    void SetRocketPart();

    Vec2 _place;
    Ref<Transform> _base;
    Ref<Model> _rim, _face, _horns;
    Ref<WorldText> _name;
    Ref<Transform> _stars, _carConnector, _boxConnector, _rocketPartConnector;
    Ref<Animator> LevelNext_Animator, animatorRocket;
    Ref<Transform> rocketArt; ///< parent of the part's model
    bool _isLocked = true, _isComplete = false, _isInitedRocketPart = false;
};

/// Rubble on the road to a level.
class Map_Level_Block : public Component {
public:
    int ID = 0;

    /// Shows an arrow if the player can pay for clearing the road.
    void RefreshArrow();
    void PlayAnimationUnlockBlockLevel();
    bool IsUnlock() const;

    FIELDS_OF(Component, ID, _place, _animator, _animatorArrow)

protected:
    void OnCreated() override;
    void OnEnabled() override;

private:
    Vec2 _place;
    Ref<Animator> _animator, _animatorArrow;
};

class Map_CarOnMap : public Component {
public:
    void SetOnLevel(Transform& anchor, bool animate);
    bool IsStayOnThisTransform(const Transform& anchor) const { return _staingTransform == &anchor; }

    FIELDS_OF(Component, StateAnimator)

protected:
    void OnFrame() override;

private:
    Routine MoveTo(Ref<Transform> anchor);
    void StandOn(Transform& anchor);

    Ref<Animator> StateAnimator;
    Ref<Transform> _staingTransform;
    RoutineHandle _delayer;
    int _iterator = 200; // frames until the car hops again
};

/// The gift box that is shown on the globe, beside the level that contains it.
class Map_GiftboxOnLevel : public Component {
public:
    /// Time until the gift box disappears.
    static TimeSpan TimeLeft();
    void Init(Transform& anchor);
    void HideGiftBoxOnLevel() { Object().SetActive(false); }

    FIELDS_OF(Component, StateAnimator, SilverBox, GoldBox)

private:
    Routine Remind();
    Ref<Animator> StateAnimator;
    Ref<SceneObject> SilverBox, GoldBox;
};

/// The globe with everything on it.
class Map_Planet : public Component {
public:
    void Init();

    Map_Level_Item* GetLevel_ItemByPackAndLevel(int pack, int level) const;
    Map_Level_Block* GetBlockLevelByID(int id) const;
    Map_PlaceMarker* GetPlace(Map_PlaceMarker::Place kind) const;
    /// Returns the first ship that has to leave, or null.
    Map_UFOBlock* DueUFOBlock() const;
    void RefreshMarkersOfPlaces();
    void ReinitAllItmLevels();
    void RefreshAllArrowInBlocks();
    const std::vector<Ref<Map_Level_Item>>& Levels() const { return _levels; }

    // `RotateTo` turns the camera smoothly, `FastRotateTo` immediately.
    void RotateTo(int pack, int level) const;
    void RotateTo(const Map_Level_Item& item) const;
    void RotateTo(const Map_Level_Block& block) const;
    void FastRotateTo(int pack, int level) const;
    void FastRotateToCurrentSelectedPackAndLevel() const { FastRotateTo(GetSelectedPackAndLevel().Pack, GetSelectedPackAndLevel().Level); }
    /// Returns the level closest to the center of the view.
    LevelsConfig::PackAndLevel LevelInView() const;
    /// Returns the level that was played or selected last.
    static LevelsConfig::PackAndLevel GetSelectedPackAndLevel() { return {Progress::levels().LastLoad_Pack, Progress::levels().LastLoad_Level}; }
    void SetSelectedPackAndLevel(int pack, int level);

    Ref<::MapCameraRotator> MapCameraRotator;
    Ref<Map_GiftboxOnLevel> BoxOnMap;

    FIELDS_OF(Component, MapCameraRotator, BoxOnMap)

private:
    std::vector<Ref<Map_Level_Item>> _levels;
    std::vector<Ref<Map_Level_Block>> _blocks;
};
