#include "game/services/pane_download_addressables.h"

#include "engine/device/device.h"
#include "game/foundation/localization.h"
#include "game/services/addressables_wrapper.h"
#include "game/shell/game_funcs.h"

#include <algorithm>

COMPONENT(PaneDownloadAddressables)

void PaneDownloadAddressables::OnCreated() {
    _btnDownload->onClick().Add(*this, [this] { StartDownload(*_btnDownload, _groupName); });
    _btnDownloadAll->onClick().Add(*this, [this] { StartDownload(*_btnDownloadAll, AddressablesWrapper::GetAllGroupsName()); });
    _btnLater->onClick().Add(*this, [this] { Hide(); });
}

void PaneDownloadAddressables::Show(int pack, std::function<void()> actAfterDonwload) {
    _groupName = AddressablesWrapper::GetDownloadGroupsFromPack(pack);
    _actAfterDonwload = std::move(actAfterDonwload);
    _sliderProgress->SetValue(0);
    ShowButtons(true);
    Object().SetActive(true);
    ShowSizes();
    AddressablesWrapper::GetSize(AddressablesWrapper::GetAllGroupsName(), _txtDownloadThisPack);
}

void PaneDownloadAddressables::ShowButtons(bool shown) {
    _objBtns->SetActive(shown);
    _objText->SetActive(!shown);
}

void PaneDownloadAddressables::ShowSizes() {
    AddressablesWrapper::GetSize(_groupName, _txtDownload, "DOWNLOAD");
    AddressablesWrapper::GetSize(AddressablesWrapper::GetAllGroupsName(), _txtDownloadAll, "DOWNLOAD ALL");
    AddressablesWrapper::Groups others = AddressablesWrapper::GetAllGroupsName();
    std::erase_if(others, [this](const std::string& group) { return std::ranges::find(_groupName, group) != _groupName.end(); });
    Content::QuerySize(others, [all = _btnDownloadAll](std::optional<int64_t> bytes) {
        if (all && bytes) all->Object().SetActive(*bytes > 0); // otherwise both buttons would download the same
    });
}

void PaneDownloadAddressables::StartDownload(CustomButton& button, const std::vector<std::string>& groups) {
    if (button.StateManager().Current() == ButtonStateManager::States::UnActive) return;
    ShowButtons(false);
    const auto onDone = [this](bool ok) { // `this` is safe: the routine ends with the panel
        if (!ok) {
            ShowButtons(true);
            GameFuncs::ShowMessage(Localizator::ByKey("CANT DOWNLOAD"));
        } else if (_actAfterDonwload) {
            _actAfterDonwload();
        }
    };
    Start(AddressablesWrapper::Instance().DownloadAsset(groups, _txtSize, onDone, _sliderProgress));
}

void PaneDownloadAddressables::OnFrame() {
    if (_objText->ActiveSelf()) return;
    const Reachability connection = Device::GetReachability();
    const bool hadInternet = std::exchange(_haveInternet, connection != Reachability::None);
    _objWIFI->SetActive(connection != Reachability::Local);
    for (const auto& button : {_btnDownload, _btnDownloadAll})
        button->StateManager().SwitchState(_haveInternet ? ButtonStateManager::States::Normal : ButtonStateManager::States::UnActive);
    if (_haveInternet && !hadInternet) ShowSizes();
}
