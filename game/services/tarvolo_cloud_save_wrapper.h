#pragma once

#include "game/foundation/instances.h"
#include "game/services/server_query.h"

#include <functional>

/// Moves the player's game to another device by way of the developer's server. The game is stored there under an id, fetched with that
/// id, and then emptied on the server, so that it continues in one place only.
class TarvoloCloudSaveWrapper : public DontDestroyOnLoadInstance<TarvoloCloudSaveWrapper> {
public:
    using Callback = std::function<void()>;

    /// Selects this device's id for the following calls, and creates one if necessary.
    void Init();
    /// Selects an id entered by the player, for the following calls.
    void InitFromUserId(const std::string& id);

    /// Uploads the current game. Every callback may be empty.
    void SendCloudSave(Callback saveComplete, Callback saveError, Callback saveErrorNoInternet);
    /// Empties the copy on the server.
    void SendCloudSaveDataNull(Callback saveComplete, Callback saveError, Callback saveErrorNoInternet);
    /// Fetches the saved game from the server. It replaces the one on this device, unless `mayReplace` returns false. Calls `success`
    /// with false if the game has already moved to another device.
    void GetCloudSave(std::function<void(bool)> success, Callback error, Callback errorNoInternet, std::function<bool()> mayReplace = {});
    void DeleteCloud();

    /// Replaces all sections of the saved game that can move between devices. If `user` holds no valid game, throws and changes
    /// nothing.
    void CloudDataSave(const Tarvolo_Cloud_Save::UserCloudSave& user);

    /// True if the server had no game under the id of the last request.
    bool UserNotCloudSave() const { return _userNotCloudSave; }

    FIELDS_OF(DontDestroyOnLoadInstance<TarvoloCloudSaveWrapper>)

private:
    /// Returns false when the game has already moved to another device.
    bool Receive(const Tarvolo_Cloud_Save::UserCloudSave* save, const std::function<bool()>& mayReplace);
    void Send(std::optional<std::string> text, Callback saveComplete, Callback saveError, Callback saveErrorNoInternet);

    bool _userNotCloudSave = false;
};
