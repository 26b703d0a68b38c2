#pragma once

#include "engine/device/content.h"
#include "engine/ui/controls.h"
#include "game/foundation/instances.h"

#include <string_view>

/// Downloads the levels that don't come with the game. They are divided into download groups; a pack of levels may need several of
/// these. Once downloaded, the levels are scenes like all others.
class AddressablesWrapper : public DontDestroyOnLoadInstance<AddressablesWrapper> {
public:
    using Groups = Content::Groups;

    /// Finds out what still has to be downloaded. Call once at start-up.
    void Init();

    /// Returns false for levels that come with the game.
    static bool ThisLevelInAddressables(std::string_view sceneName);
    /// The download groups that a pack's levels need. Empty for an unknown pack.
    static Groups GetDownloadGroupsFromPack(int pack);
    static const Groups& GetAllGroupsName();

    /// Checks whether a level can be played without a download. Await this, then call `checkDonwloadedGroupLevels` for the result.
    Routine CheckDonwloadedGroupLevels(int pack, int level);
    bool checkDonwloadedGroupLevels() const { return _checkDonwloadedGroupLevels; }

    /// Downloads the groups and all available updates. If anything failed, calls `actAfterDonwload` with false. Otherwise calls it
    /// with true, after a moment in which the player sees the full bar.
    Routine DownloadAsset(Groups group, Ref<Text> txtSize, std::function<void(bool)> actAfterDonwload, Ref<Slider> sliderProgress);
    /// Shows the download size in `txt`, after the text of `key` if there is one.
    static void GetSize(Groups nameGroup, Ref<Text> txt, const std::string& key = {});

    /// Finds the file of an environment's layout, built in or downloaded. Empty if it still has to be downloaded.
    static std::optional<std::filesystem::path> FindLayout(const std::string& name);
    /// Deletes the download group that contains the layout.
    static void DeleteLayout(const std::string& name);
    /// Deletes everything that was downloaded.
    static void clean() { Content::ClearAll(); }

    FIELDS_OF(DontDestroyOnLoadInstance<AddressablesWrapper>)

private:
    Routine CheckAllGroupsFromDownloads();
    bool IsNeeded(const Groups& groups) const;

    std::vector<Groups> needDownloadGroups; ///< groups of each pack that still has to be downloaded
    std::vector<std::string> catalogsToUpdate;
    bool _checkDonwloadedGroupLevels = false;
};
