#pragma once

#include "game/ui/custom_button.h"

/// Base of windows that talk to the cloud server: shows a loading panel, then one of three results. The player can leave at any time.
class DefaultPaneTarvoloServer : public ScreenPanel {
public:
    CLASS_ENUM(ResultSave, Complete, Failed, LostConnection)
    /// Shows one of the three possible results of a request to the server.
    class MiniPanel : public Component {
    public:
        CustomButton& Close() const { return *btnClose; }
        FIELDS_OF(Component, btnClose)

    private:
        Ref<CustomButton> btnClose;
    };

    void Show() override;
    void ShowPanelLoading();
    void ShowPanelResults(ResultSave resultSave);
    virtual void CloseMiniPane() { panelResults->Hide(); }

    FIELDS_OF(ScreenPanel, panelLoading, panelResults, objPaneResultsSuccess, objPaneResultsFailed, objPaneResultsConnectionLost)

protected:
    void OnCreated() override;
    /// Wraps a callback of a request so that it runs only if the window still exists.
    template<class Action> auto Later(Action action) {
        return [pane = Ref<DefaultPaneTarvoloServer>(this), action] {
            if (pane) action();
        };
    }
    auto ShowLater(ResultSave result) {
        return Later([this, result] { ShowPanelResults(result); });
    }
    /// Returns false and shows an error when the device has no connection at all.
    bool CheckConnection();

private:
    Ref<AnimPanel> panelLoading, panelResults;
    Ref<MiniPanel> objPaneResultsSuccess, objPaneResultsFailed, objPaneResultsConnectionLost;
};

/// Uploads the game and shows the id with which another device can fetch it.
class SaveCloudFromTarvoloServer : public DefaultPaneTarvoloServer {
public:
    static SaveCloudFromTarvoloServer* LoadPrefab(Transform* parent);
    void Show() override;

    FIELDS_OF(DefaultPaneTarvoloServer, btnDownload, objStep1, objStep2, txtId)
    METHODS_OF(DefaultPaneTarvoloServer, ClickSaveButton, ClickCopiIdButton, ClickDownloadButton)

protected:
    void OnFrame() override;

private:
    void ClickSaveButton();
    void ClickCopiIdButton();
    void ClickDownloadButton();
    void ShowStep();

    Ref<SceneObject> btnDownload;
    Ref<SceneObject> objStep1, objStep2; ///< shown before and after the first upload
    Ref<Text> txtId;
};

/// Fetches a game by an id that the player enters, replaces their own game with it and restarts.
class LoadSaveFromTarvoloServer : public DefaultPaneTarvoloServer {
public:
    static LoadSaveFromTarvoloServer* LoadPrefab();
    void Hide() override;
    void CloseMiniPane() override;

    FIELDS_OF(DefaultPaneTarvoloServer, inputField)
    METHODS_OF(DefaultPaneTarvoloServer, Load, Paste)

private:
    void Load();
    void Paste();
    void LoadSplash();

    Ref<TextInput> inputField;
    int _attempt = 0;         ///< incremented when an attempt starts and when the window closes, so that answers to older attempts are ignored
    bool _isReplaced = false; ///< the fetched game has replaced the player's
};
