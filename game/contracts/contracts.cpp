#include "engine/scene/component.h"
#include "game/contracts/actors.h"
#include "game/contracts/game_states.h"
#include "game/contracts/items.h"
#include "game/contracts/missions.h"
#include "game/contracts/panels.h"
#include "game/contracts/pool_keys.h"
#include "game/contracts/purchases.h"
#include "game/contracts/users.h"

INTERFACE(IActor)
INTERFACE(IBonus)
INTERFACE(IReadOnlyPosition)
INTERFACE(IReadOnlyTransform)
INTERFACE(IPosition)
INTERFACE(ITransform)
INTERFACE(IReadOnlyPanel)
INTERFACE(IPanel)
INTERFACE(IOnClickHandler)
INTERFACE(IMarkerController)
INTERFACE(ICustomButton)
