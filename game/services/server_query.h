#pragma once

#include "engine/core/fields.h"

#include <optional>
#include <string>

/// The messages between the game and its cloud server. Members are written in this order.
namespace Tarvolo_Cloud_Save {
/// The envelope of every request and reply. `data` contains one of the records below as JSON.
struct ServerQuery {
    std::string query;
    std::optional<std::string> data;
    FIELDS(query, data)
};

struct AutorizationPlayerRequest {
    std::string firebaseId;
    FIELDS(firebaseId)
};
struct TarvoloCloudSaveRequest {
    std::string firebaseId, projectId;
    FIELDS(firebaseId, projectId)
};
struct UserCloudSave {
    std::string firebaseUser;                ///< the user's id
    std::optional<std::string> userSaveJson; ///< empty: the game has moved to another device
    std::string projectId;
    DateTime saveTime;
    FIELDS(firebaseUser, userSaveJson, projectId, saveTime)
};
struct TarvoloUser {
    std::string firebaseId, tarvoloId;
    bool isPremiumUser = false;
    FIELDS(firebaseId, tarvoloId, isPremiumUser)
};

namespace RequestKeys {
constexpr const char* USERAUTORIZATION = "USERCONNECT";
constexpr const char* USERAUTORIZATIONCOMPLETE = "USERCONNECTCONNECTCOMPLETE";
constexpr const char* ERRORUSERCONNECT = "USERCONNECTERROR";
constexpr const char* USERCHANGESTATUS = "USERCHANGESTATUS";
constexpr const char* USERCHANGESTATUSERROR = "USERCHANGESTATUSERROR";
constexpr const char* USERCHANGESTATUSCOMPLETE = "USERCHANGESTATUSCOMPLETE";
constexpr const char* GETCLOUDSAVE = "GETCLOUDSAVE";
constexpr const char* CLOUDSAVEISLOADED = "CLOUDSAVEISLOADED";
constexpr const char* CLOUDSAVEUSERUPDATE = "CLOUDSAVEUSERUPDATE";
constexpr const char* CLOUDSAVEERROR = "CLOUDSAVEERROR";
constexpr const char* CLOUDSAVEISEMPTY = "CLOUDSAVEISEMPTY";
constexpr const char* CLOUDSAVEUPDATEERROR = "CLOUDSAVEUPDATEERROR";
constexpr const char* CLOUDSAVEISUPDATED = "CLOUDSAVEISUPDATED";
constexpr const char* CLOUDSAVEDELETESAVE = "CLOUDSAVEDELETESAVE";
constexpr const char* CLOUDSAVEDELETESAVECOMPLETE = "CLOUDSAVEDELETECOMPLETE";
constexpr const char* CLOUDSAVEDELETEERROR = "CLOUDSAVEDELETEERROR";
}

/// Encodes a message: JSON in UTF-16, deflated, then encrypted with the keys from `ServerConfig`.
std::string Pack(const ServerQuery& query);
/// Decodes a message. Returns nothing when it is corrupt, encrypted with other keys, or unreasonably large.
std::optional<ServerQuery> Unpack(std::string_view message);
}
