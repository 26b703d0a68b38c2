#pragma once

#include "game/contracts/service_hooks.h"

/// Generates names for simulated users: numbered ones, ones with a year of birth, and others from the lists in assets/Json.
namespace NickNamesController {
using NickNamesGenerationSettings = ServiceHooks::Names;
using GenerationSettings = Contracts::NickNamesGenerationSettings::GenerationSettings;

ENUM(ListType, NickNames1, NickNames2, NickNames3, NickNames4, NickNames5, Countries)
/// Returns an empty vector if there is no such list.
std::vector<std::string> LoadList(ListType listType);

/// Returns `value` names in random order. Each rule yields at most its `amount`; the rest come from the lists, then from numbered
/// names.
std::vector<std::string> GenerateNickNames(int value, const std::vector<NickNamesGenerationSettings>& settings);
}
