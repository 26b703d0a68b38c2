#include "game/map/no_internet_modal.h"

#include "engine/device/device.h"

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
    co_await Until([] { return Device::GetReachability() != Reachability::None; });
    Hide();
}
