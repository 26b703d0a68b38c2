#pragma once

#include "engine/device/content.h"
#include "engine/ui/controls.h"
#include "game/foundation/instances.h"

#include <string_view>

/// The levels that don't come with the game: which groups of files a pack needs, whether they are there, and how to fetch them.
/// Once fetched they are scenes like all others.
class AddressablesWrapper : public DontDestroyOnLoadInstance<AddressablesWrapper> {
public:
    using Groups = Content::Groups;

    /// Finds out what is still to be fetched. Once a start.
    void Init();

    /// False for the levels that are built in.
    static bool ThisLevelInAddressables(std::string_view sceneName);
    /// What is fetched together with a pack's levels; nothing for an unknown one.
    static Groups GetDownloadGroupsFromPack(int pack);
    static const Groups& GetAllGroupsName();

    /// Whether a level can be played without fetching anything: wait for the first, then ask the second.
    Routine CheckDonwloadedGroupLevels(int pack, int level);
    bool checkDonwloadedGroupLevels() const { return _checkDonwloadedGroupLevels; }

    /// Fetches the groups and whatever is newer than what is there. `actAfterDonwload` hears how it went; after a success a
    /// little later, so that the full bar can be seen.
    Routine DownloadAsset(Groups group, Ref<Text> txtSize, std::function<void(bool)> actAfterDonwload, Ref<Slider> sliderProgress);
    /// Puts the size of what is to be fetched behind the text of a key, or alone.
    static void GetSize(Groups nameGroup, Ref<Text> txt, const std::string& key = {});

    /// The file of a place, wherever it lies; none while it has to be fetched.
    static std::optional<std::filesystem::path> FindLayout(const std::string& name);
    /// Throws away the group that brought a place.
    static void DropLayout(const std::string& name);
    /// Throws away all that was fetched.
    static void clean() { Content::ClearAll(); }

    FIELDS_OF(DontDestroyOnLoadInstance<AddressablesWrapper>)

private:
    Routine CheckAllGroupsFromDownloads();
    bool IsNeeded(const Groups& groups) const;

    std::vector<Groups> needDownloadGroups; ///< as the packs need them
    std::vector<std::string> catalogsToUpdate;
    bool _checkDonwloadedGroupLevels = false;
};
