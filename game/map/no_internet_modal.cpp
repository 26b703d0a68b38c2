#include "game/map/no_internet_modal.h"

#include "game/services/network_manager.h"

COMPONENT(NoInternetModal)

void NoInternetModal::OnCreated() {
    _btnLeave->onClick().Add(*this, [this] { onClickLeave(); });
}

void NoInternetModal::Show() {
    onShowing();
    AbstractModal::Show();
}

void NoInternetModal::Init(bool needAutoHide) {
    if (needAutoHide) Start(WaitForInternet());
}

Routine NoInternetModal::WaitForInternet() {
    bool isThere = false;
    for (;;) {
        NetworkManager::Instance().CheckInternetReachabilityFunc([&] { isThere = true; }, [] {});
        if (isThere) break;
        co_await NextFrame();
    }
    Hide();
}
