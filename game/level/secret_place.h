#pragma once

#include "engine/physics/collider.h"
#include "game/contracts/fight.h"

#include <functional>
#include <vector>

/// A trigger volume at one end of a secret lane. Calls `OnEnter` when the player's car drives in.
class SecretPlace_Trigger : public Component {
public:
    std::function<void()> OnEnter;
    FIELDS_OF(Component)

protected:
    void OnTriggerEnter(Collider& other) override;
};

/// A secret lane that the player hasn't found in an earlier run. While the player is inside, the star clock stops, so that no star is
/// lost.
class SecretPlace_Controller : public Component {
public:
    std::vector<Ref<SecretPlace_Trigger>> EnterTriggers, ExitTriggers; ///< an enter trigger at each end; farther out, an exit trigger
    FIELDS_OF(Component, EnterTriggers, ExitTriggers)

protected:
    void OnFirstFrame() override;

private:
    void Enter(SecretPlace_Trigger& end);

    Fight::Hold _clock;
};
