#pragma once

#include "engine/physics/collider.h"
#include "game/contracts/fight.h"

#include <functional>
#include <vector>

/// A volume at one end of a secret place. It tells when the player's car comes.
class SecretPlace_Trigger : public Component {
public:
    std::function<void()> OnEnter;
    FIELDS_OF(Component)

protected:
    void OnTriggerEnter(Collider& other) override;
};

/// A lane that is open until it was found in some earlier run. The clock of stars stands while the player is inside, at whichever end
/// he came in.
class SecretPlace_Controller : public Component {
public:
    std::vector<Ref<SecretPlace_Trigger>> EnterTriggers, ExitTriggers; ///< the latter farther out
    FIELDS_OF(Component, EnterTriggers, ExitTriggers)

protected:
    void OnFirstFrame() override;

private:
    void Enter(SecretPlace_Trigger& end);

    Fight::Hold _clock;
};
