#pragma once

#include "game/ui/custom_button.h"

#include <functional>

/// Offers to download the levels of a pack, or all missing ones.
class PaneDownloadAddressables : public Component {
public:
    /// Calls `actAfterDonwload` when the levels have been downloaded.
    void Show(int pack, std::function<void()> actAfterDonwload);
    void Hide() { Object().SetActive(false); }

    FIELDS_OF(Component, _sliderProgress, _objBtns, _objText, _btnDownload, _btnDownloadAll, _btnLater, _txtDownload, _txtDownloadThisPack,
              _txtDownloadAll, _txtSize, _objWIFI)

protected:
    void OnCreated() override;
    void OnFrame() override;

private:
    void StartDownload(CustomButton& button, const std::vector<std::string>& groups);
    void ShowButtons(bool shown);
    void ShowSizes();

    Ref<Slider> _sliderProgress;
    Ref<SceneObject> _objBtns, _objText; ///< `_objBtns`: shown with the offer; `_objText`: shown during the download
    Ref<CustomButton> _btnDownload, _btnDownloadAll, _btnLater;
    Ref<Text> _txtDownload, _txtDownloadThisPack, _txtDownloadAll, _txtSize;
    Ref<SceneObject> _objWIFI; ///< warns that the connection is metered or missing
    std::vector<std::string> _groupName;
    std::function<void()> _actAfterDonwload;
    bool _haveInternet = true;
};
