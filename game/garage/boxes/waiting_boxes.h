#pragma once

#include "engine/ui/controls.h"
#include "game/data/progress/boxes.h"
#include "game/foundation/inspector_map.h"
#include "game/ui/ierarchy_items.h"
#include "game/ui/panel.h"

/// Shows how many keys of each kind the player has.
class KeysUI : public Component {
public:
    void ReInit();
    FIELDS_OF(Component, _dictionaryKeyTypeTextPair)

private:
    InspectorDictionary<Keys, Ref<Text>> _dictionaryKeyTypeTextPair;
};

/// A tile for all boxes of one kind that aren't in a slot.
class BoxItemUI : public Component {
public:
    Event<> onClick;

    void Init(Progress::GiftBoxes boxes, bool showsTime);
    const Progress::GiftBoxes& Boxes() const { return _boxes; }
    Image& Picture() const { return *_img; }
    /// Signals that no slot is free.
    void ShowNoFreeSlot();

    FIELDS_OF(Component, _btn, _img, _txtCount, _txtTime)

protected:
    void OnCreated() override;

private:
    Ref<Button> _btn;
    Ref<Image> _img;
    Ref<Text> _txtCount, _txtTime;
    Progress::GiftBoxes _boxes;
};

/// The boxes that aren't in a slot, one tile per kind, and the keys that open them.
class BoxesItemsCount : public Component {
public:
    Event<BoxItemUI&> onPickedBox; ///< raised when the player presses a tile; the listener takes the newest box of that kind

    void ReInit();
    Transform& BoxesPlaceHolder() const { return _boxes.PlaceHolder(); }

    FIELDS_OF(Component, _boxes, _panelNoBoxes, _keysUI)

private:
    IerarchyItems<BoxItemUI> _boxes;
    Ref<AbstractPanel> _panelNoBoxes;
    Ref<KeysUI> _keysUI;
};
