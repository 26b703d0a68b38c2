#pragma once

#include "engine/animation/animator.h"
#include "game/garage/library/entry.h"

/// The stand on which one enemy or item is seen from all sides.
class Garage_Library : public Component {
public:
    /// Turns the stand to show the entry; an empty one leaves the stand empty.
    void Show(const LibraryEntry& entry);
    /// Called by the animation while the old model is out of sight: replaces it with the next.
    void AnimAction_ChangeToNext();

    FIELDS_OF(Component, carsPlaceHolder, itemsPlaceHolder, _table)
    METHODS_OF(Component, AnimAction_ChangeToNext)

protected:
    void OnFrame() override;

private:
    static constexpr float Turn = 24; // degrees per second

    Ref<Transform> carsPlaceHolder, itemsPlaceHolder; ///< parents of the models: one for enemies, which stand, and one for items, which hover
    Ref<Transform> _table;
    LibraryEntry _entry, _shown; // `_entry`: requested; `_shown`: on the stand
};
