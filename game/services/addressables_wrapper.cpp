#include "game/services/addressables_wrapper.h"

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/scene/future.h"
#include "engine/ui/text_widget.h"
#include "game/contracts/service_hooks.h"
#include "game/data/config/level_name.h"
#include "game/data/progress/levels.h"
#include "game/foundation/localization.h"

#include <algorithm>
#include <array>

COMPONENT(AddressablesWrapper)

namespace {
constexpr std::array<std::string_view, 16> NamesScenesOutAddressables = {"0_0", "1_1",   "1_2",   "1_3",   "1_4",   "1_5",   "2_1",   "2_2",
                                                                         "2_3", "2_101", "2_201", "2_202", "2_203", "2_204", "2_205", "2_206"};
constexpr float TimeOfFullBar = 1.5f; // real seconds for which the full bar stays visible

const Subscription started = ServiceHooks::Get().onStartContent.AddForever([] { AddressablesWrapper::Instance().Init(); });

std::string Megabytes(double bytes) { return StringTable::TwoDecimals(bytes / 1024 / 1024) + Localizator::ByKey("MB"); }
}

void AddressablesWrapper::Init() {
    Content::Start([self = Ref<AddressablesWrapper>(this)](const std::string& error) {
        Log::Info("The downloads are ready {}", error);
        if (self) self->Start(self->CheckAllGroupsFromDownloads());
    });
}

bool AddressablesWrapper::ThisLevelInAddressables(std::string_view sceneName) {
    return std::ranges::find(NamesScenesOutAddressables, sceneName) == NamesScenesOutAddressables.end();
}

const AddressablesWrapper::Groups& AddressablesWrapper::GetAllGroupsName() {
    static const Groups all = {"Underground", "DownTown", "Arizona", "Forest"};
    return all;
}

AddressablesWrapper::Groups AddressablesWrapper::GetDownloadGroupsFromPack(int pack) {
    const auto& all = GetAllGroupsName();
    if (pack == 1 || pack == 2) return {all[1], all[2]};
    return pack >= 0 && pack < int(all.size()) ? Groups{all[size_t(pack)]} : Groups();
}

bool AddressablesWrapper::IsNeeded(const Groups& groups) const { return std::ranges::find(needDownloadGroups, groups) != needDownloadGroups.end(); }

Routine AddressablesWrapper::CheckAllGroupsFromDownloads() {
    for (int pack = 0; pack < int(Progress::levels().Packs.size()); ++pack) {
        const Groups groups = GetDownloadGroupsFromPack(pack);
        Future<std::optional<int64_t>> size;
        Content::QuerySize(groups, size.Callback());
        co_await size;
        if (size->value_or(0) > 0 && !IsNeeded(groups)) needDownloadGroups.push_back(groups);
    }
}

Routine AddressablesWrapper::CheckDonwloadedGroupLevels(int pack, int level) {
    _checkDonwloadedGroupLevels = false;
    const Groups groups = GetDownloadGroupsFromPack(pack);
    const std::string name = LevelName::Of(pack, level);
    if (ThisLevelInAddressables(name)) {
        Future<std::optional<int64_t>> size; // queried even for levels downloaded earlier, since their files may have been deleted
        Content::QuerySize(groups, size.Callback());
        co_await size;
        if (*size ? **size > 0 : !Scenes::Exists(name)) co_return;
        if (IsNeeded(groups)) {
            Future<std::vector<std::string>> newer;
            Content::CheckForUpdates(newer.Callback());
            co_await newer;
            catalogsToUpdate = *newer;
            if (!catalogsToUpdate.empty()) co_return;
        }
    }
    _checkDonwloadedGroupLevels = true;
}

Routine AddressablesWrapper::DownloadAsset(Groups group, Ref<Text> txtSize, std::function<void(bool)> actAfterDonwload, Ref<Slider> sliderProgress) {
    const auto tell = [&](float progress, int64_t total) {
        if (total <= 0) return; // nothing to download
        if (txtSize) txtSize->SetText(Megabytes(double(progress) * double(total)) + "/" + Megabytes(double(total)));
        if (sliderProgress) sliderProgress->SetValue(progress);
    };
    for (const bool isUpdate : {false, true}) {
        const auto transfer = isUpdate ? Content::Update(catalogsToUpdate) : Content::Download(group);
        for (; !transfer->isDone; co_await NextFrame()) tell(transfer->progress, transfer->total);
        if (transfer->isOk) tell(1, transfer->total);
        if (!transfer->isOk) {
            Log::Warning("The levels couldn't be fetched");
            if (actAfterDonwload) actAfterDonwload(false);
            co_return;
        }
    }
    catalogsToUpdate.clear();
    std::erase(needDownloadGroups, group);
    co_await RealSeconds(TimeOfFullBar);
    if (actAfterDonwload) actAfterDonwload(true);
}

void AddressablesWrapper::GetSize(Groups nameGroup, Ref<Text> txt, const std::string& key) {
    Content::QuerySize(std::move(nameGroup), [txt, key](std::optional<int64_t> bytes) {
        if (txt && bytes) txt->SetText((key.empty() ? "" : Localizator::ByKey(key) + " ") + Megabytes(double(*bytes)));
    });
}

namespace {
std::string LayoutFile(const std::string& name) { return "layouts/" + name + ".json"; }
}
std::optional<std::filesystem::path> AddressablesWrapper::FindLayout(const std::string& name) {
    if (!Files::IsPlainName(name)) return std::nullopt;
    if (const auto builtIn = Files::Assets() / "levels" / LayoutFile(name); Files::Exists(builtIn)) return builtIn;
    for (const std::string& group : GetAllGroupsName())
        if (auto fetched = Content::Find(group, LayoutFile(name))) return fetched;
    return std::nullopt;
}
void AddressablesWrapper::DeleteLayout(const std::string& name) {
    for (const std::string& group : GetAllGroupsName())
        if (Content::Find(group, LayoutFile(name))) Content::Clear({group});
}
