#pragma once

#include "game/foundation/instances.h"
#include "game/services/server_query.h"

#include <functional>

/// Takes the player's game to another device, by way of the maker's server: stored there under an id, fetched by that id, and
/// emptied afterwards, so that it goes on in one place only.
class TarvoloCloudSaveWrapper : public DontDestroyOnLoadInstance<TarvoloCloudSaveWrapper> {
public:
    using Callback = std::function<void()>;

    /// What follows is about this device's id, which is made when there is none.
    void Init();
    /// What follows is about the save of somebody who told his id.
    void InitFromUserId(const std::string& id);

    /// Stores the game in play. Every callback may be empty.
    void SendCloudSave(Callback saveComplete, Callback saveError, Callback saveErrorNoInternet);
    /// Empties what is stored.
    void SendCloudSaveDataNull(Callback saveComplete, Callback saveError, Callback saveErrorNoInternet);
    /// Fetches what is stored and puts it in place of the player's game, if `mayReplace` agrees then; without one it always is.
    /// `success` gets false when the stored game was taken elsewhere.
    void GetCloudSave(std::function<void(bool)> success, Callback error, Callback errorNoInternet, std::function<bool()> mayReplace = {});
    void DeleteCloud();

    /// Replaces the sections that travel, all or none. Throws when the text is no saved game.
    void CloudDataSave(const Tarvolo_Cloud_Save::UserCloudSave& user);

    /// The last fetch found nothing under the id.
    bool UserNotCloudSave() const { return _userNotCloudSave; }

    FIELDS_OF(DontDestroyOnLoadInstance<TarvoloCloudSaveWrapper>)

private:
    /// False when the stored game was taken elsewhere.
    bool Receive(const Tarvolo_Cloud_Save::UserCloudSave* save, const std::function<bool()>& mayReplace);
    void Send(std::optional<std::string> text, Callback saveComplete, Callback saveError, Callback saveErrorNoInternet);

    bool _userNotCloudSave = false;
};
