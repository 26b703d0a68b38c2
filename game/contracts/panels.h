#pragma once

#include "engine/core/event.h"

class ButtonStateManager;

class IReadOnlyPanel {
public:
    virtual ~IReadOnlyPanel() = default;
    /// `onShow` and `onHide` are raised before `IsShowed` changes.
    virtual Event<>& onShow() = 0;
    virtual Event<>& onHide() = 0;
    virtual bool IsShowed() const = 0;
};

class IPanel : public virtual IReadOnlyPanel {
public:
    virtual void SwitchTo(bool state) = 0;
    virtual void Show() = 0;
    virtual void Hide() = 0;
};

class IOnClickHandler {
public:
    virtual ~IOnClickHandler() = default;
    virtual Event<>& onClick() = 0;
};

class IMarkerController {
public:
    virtual ~IMarkerController() = default;
    /// Shows or hides the badge.
    virtual void SetStateMarker(bool state) = 0;
};

class ICustomButton : public virtual IOnClickHandler, public virtual IPanel, public virtual IMarkerController {
public:
    virtual ButtonStateManager& StateManager() = 0;
};
