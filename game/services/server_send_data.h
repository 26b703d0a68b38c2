#pragma once

#include "game/services/server_query.h"

#include <functional>

/// The client of the cloud server. Each request has a connection of its own. Results arrive in a later frame through one of the
/// callbacks, any of which may be empty.
class ServerSendData {
public:
    using Callback = std::function<void()>;

    static ServerSendData& Instance();

    /// Sets the user for all following requests. May be called again with another one.
    void Initializaation(std::string projectId, std::string firebaseId);
    bool IsInitialization() const { return !_firebaseId.empty(); }

    /// Calls `onSaveLoadComplete` with null when the server has no game of this user.
    void GetCloudSave(std::function<void(const Tarvolo_Cloud_Save::UserCloudSave*)> onSaveLoadComplete, Callback onLoadFail,
                      Callback onInternetConnectError);
    /// Without `playerData`, empties the server's copy, so that no device can fetch it any more.
    void SaveCloudSave(std::optional<std::string> playerData, Callback onSaveIsSaved, Callback onError, Callback onInternetConnectError);

    void Autorization(std::function<void(const Tarvolo_Cloud_Save::TarvoloUser&)> onCompleteAuthorization, Callback onFail,
                      Callback onInternetConnectError);
    // Requires a successful `Autorization`, as does `ChangePlayerStatus`.
    void DeleteSave(Callback onComplete, Callback onError, Callback onInternetConnectError);
    void ChangePlayerStatus(bool status, Callback onComplete, Callback onError, Callback onInternetConnectError);

private:
    using Reply = std::function<void(const Tarvolo_Cloud_Save::ServerQuery&)>;

    static void Log(const std::string& message, bool error = false);
    void Exchange(Tarvolo_Cloud_Save::ServerQuery request, Reply onReply, Callback onFail, Callback onInternetConnectError);

    std::string _projectId, _firebaseId;
    std::optional<Tarvolo_Cloud_Save::TarvoloUser> _tarvoloUser;
};
