#pragma once

#include "engine/core/enums.h"
#include "engine/core/event.h"

#include <string>

/// A user of a league or a match: the player or a simulated one.
class IUserData {
public:
    virtual ~IUserData() = default;
    virtual Event<int>& onAddedKills() = 0;
    virtual int Id() const = 0;
    virtual std::string Ico() const = 0;      ///< icon of the avatar
    virtual std::string IcoFrame() const = 0; ///< color of the avatar's frame
    virtual std::string Name() const = 0;
    virtual int Kills() const = 0;
    virtual void AddKills(int value) = 0;
};

namespace Contracts::NickNamesGenerationSettings {
ENUM(GenerationSettings, WithUnderlines, WithCountry, WithYearOfBirth, DefaultNickName)
}
