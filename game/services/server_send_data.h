#pragma once

#include "game/services/server_query.h"

#include <functional>

/// The game's talks with its cloud server, each over a connection of its own. Results come in a later frame, through one of
/// the callbacks; any of them may be empty.
class ServerSendData {
public:
    using Callback = std::function<void()>;

    static ServerSendData& Instance();

    /// Everything that follows is about this user; may be called again with another one.
    void Initializaation(std::string projectId, std::string firebaseId);
    bool IsInitialization() const { return !_firebaseId.empty(); }

    /// Gives null when the server has no save of this user.
    void GetCloudSave(std::function<void(const Tarvolo_Cloud_Save::UserCloudSave*)> onSaveLoadComplete, Callback onLoadFail,
                      Callback onInternetConnectError);
    /// Without a text the server's copy is emptied; it is then taken by nobody any more.
    void SaveCloudSave(std::optional<std::string> playerData, Callback onSaveIsSaved, Callback onError, Callback onInternetConnectError);

    void Autorization(std::function<void(const Tarvolo_Cloud_Save::TarvoloUser&)> onCompleteAuthorization, Callback onFail,
                      Callback onInternetConnectError);
    // Both need an authorised user.
    void DeleteSave(Callback onComplete, Callback onError, Callback onInternetConnectError);
    void ChangePlayerStatus(bool status, Callback onComplete, Callback onError, Callback onInternetConnectError);

private:
    using Reply = std::function<void(const Tarvolo_Cloud_Save::ServerQuery&)>;

    static void Log(const std::string& message, bool error = false);
    void Exchange(Tarvolo_Cloud_Save::ServerQuery request, Reply onReply, Callback onFail, Callback onInternetConnectError);

    std::string _projectId, _firebaseId;
    std::optional<Tarvolo_Cloud_Save::TarvoloUser> _tarvoloUser;
};
