#pragma once

#include "engine/animation/animator.h"
#include "game/garage/library/entry.h"

/// The stand on which one enemy or item is seen from all sides.
class Garage_Library : public Component {
public:
    /// The stand turns over to it; of no kind: to nothing.
    void Show(const LibraryEntry& entry);
    /// The old model is out of sight: the next one takes its place.
    void AnimAction_ChangeToNext();

    FIELDS_OF(Component, carsPlaceHolder, itemsPlaceHolder, _table)
    METHODS_OF(Component, AnimAction_ChangeToNext)

protected:
    void OnFrame() override;

private:
    static constexpr float Turn = 24; // degrees a second

    Ref<Transform> carsPlaceHolder, itemsPlaceHolder; ///< these hover
    Ref<Transform> _table;
    LibraryEntry _entry, _shown; // what is asked for, what stands there
};
