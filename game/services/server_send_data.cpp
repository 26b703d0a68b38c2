#include "game/services/server_send_data.h"

#include "engine/core/log.h"
#include "engine/device/server_config.h"
#include "engine/device/stand_ins.h"
#include "engine/net/codec.h"
#include "engine/net/network.h"
#include "engine/store/json.h"

using namespace Tarvolo_Cloud_Save;

namespace {
void Call(const ServerSendData::Callback& callback) {
    if (callback) callback();
}

/// Reads the record inside a reply.
template<class T> T ReadData(const ServerQuery& reply) {
    T record;
    std::string reason;
    if (!Json::ReadExternal(reply.data.value_or(""), record, reason)) throw std::runtime_error(reason);
    return record;
}

int64_t Letters(std::string_view text) { return int64_t(Codec::ToUtf16(text).size() / 2); }
}

ServerSendData& ServerSendData::Instance() {
    static ServerSendData instance;
    return instance;
}

void ServerSendData::Initializaation(std::string projectId, std::string firebaseId) {
    _projectId = std::move(projectId);
    _firebaseId = std::move(firebaseId);
}

void ServerSendData::GetCloudSave(std::function<void(const UserCloudSave*)> onSaveLoadComplete, Callback onLoadFail,
                                  Callback onInternetConnectError) {
    if (!IsInitialization()) {
        CallLater([onLoadFail] { Call(onLoadFail); });
        return;
    }
    Log("get cloud save data read start");
    const auto onReply = [onSaveLoadComplete, onLoadFail](const ServerQuery& reply) {
        if (reply.query == RequestKeys::CLOUDSAVEISEMPTY) {
            Log("save is empty");
            if (onSaveLoadComplete) onSaveLoadComplete(nullptr);
        } else if (reply.query == RequestKeys::CLOUDSAVEERROR) {
            Log("save is error");
            Call(onLoadFail);
        } else if (reply.query == RequestKeys::CLOUDSAVEISLOADED) {
            Log("save is complete and find");
            const auto save = ReadData<UserCloudSave>(reply);
            if (onSaveLoadComplete) onSaveLoadComplete(&save);
        } else {
            Log("query not found, query = " + reply.query);
        }
    };
    Exchange({RequestKeys::GETCLOUDSAVE, Json::Write(TarvoloCloudSaveRequest{_firebaseId, _projectId})}, onReply, onLoadFail, onInternetConnectError);
}

void ServerSendData::SaveCloudSave(std::optional<std::string> playerData, Callback onSaveIsSaved, Callback onError, Callback onInternetConnectError) {
    if (!IsInitialization()) {
        Log("Not initialization");
        return;
    }
    const std::string save = Json::Write(UserCloudSave{_firebaseId, std::move(playerData), _projectId, {}});
    Log(Format("client size data = {}", Letters(save)));
    const auto onReply = [onSaveIsSaved, onError](const ServerQuery& reply) {
        if (reply.query == RequestKeys::CLOUDSAVEISUPDATED) Call(onSaveIsSaved);
        if (reply.query == RequestKeys::CLOUDSAVEERROR || reply.query == RequestKeys::CLOUDSAVEUPDATEERROR) Call(onError);
    };
    Exchange({RequestKeys::CLOUDSAVEUSERUPDATE, save}, onReply, onError, onInternetConnectError);
}

void ServerSendData::Autorization(std::function<void(const TarvoloUser&)> onCompleteAuthorization, Callback onFail, Callback onInternetConnectError) {
    if (!IsInitialization()) {
        Log("not initialization");
        Call(onFail);
        return;
    }
    const auto onReply = [this, onCompleteAuthorization, onFail](const ServerQuery& reply) {
        if (reply.query != RequestKeys::USERAUTORIZATIONCOMPLETE) {
            Log("data from server != USERAUTORIZATIONCOMPLETE, data = " + reply.query);
            Call(onFail);
            return;
        }
        _tarvoloUser = ReadData<TarvoloUser>(reply);
        if (onCompleteAuthorization) onCompleteAuthorization(*_tarvoloUser);
    };
    Exchange({RequestKeys::USERAUTORIZATION, Json::Write(AutorizationPlayerRequest{_firebaseId})}, onReply, onFail, onInternetConnectError);
}

void ServerSendData::DeleteSave(Callback onComplete, Callback onError, Callback onInternetConnectError) {
    if (!_tarvoloUser) {
        Log("not initialization or inieialization player");
        return;
    }
    const auto onReply = [onComplete, onError](const ServerQuery& reply) {
        if (reply.query == RequestKeys::CLOUDSAVEDELETESAVECOMPLETE) Call(onComplete);
        else if (reply.query == RequestKeys::CLOUDSAVEDELETEERROR) Call(onError);
        else Log("not request correct " + reply.query, true);
    };
    Exchange({RequestKeys::CLOUDSAVEDELETESAVE, Json::Write(TarvoloCloudSaveRequest{_firebaseId, _projectId})}, onReply, onError,
             onInternetConnectError);
}

void ServerSendData::ChangePlayerStatus(bool status, Callback onComplete, Callback onError, Callback onInternetConnectError) {
    if (!_tarvoloUser) {
        Log("not initialization or inieialization player");
        return;
    }
    if (status == _tarvoloUser->isPremiumUser) return;
    const auto onReply = [onComplete, onError](const ServerQuery& reply) {
        if (reply.query == RequestKeys::USERCHANGESTATUSCOMPLETE) Call(onComplete);
        if (reply.query == RequestKeys::USERCHANGESTATUSERROR) Call(onError);
    };
    Exchange({RequestKeys::USERCHANGESTATUS, std::nullopt}, onReply, onError, onInternetConnectError);
}

void ServerSendData::Log(const std::string& message, bool error) {
    ::Log::Write(error ? ::Log::Level::Error : ::Log::Level::Info, "Tarvolo Cloud Save => " + message);
}

void ServerSendData::Exchange(ServerQuery request, Reply onReply, Callback onFail, Callback onInternetConnectError) {
    std::string message;
    try {
        message = Pack(request);
    } catch (const std::exception& error) {
        Log(Format("exception {}", error.what()), true);
        CallLater([onFail] { Call(onFail); });
        return;
    }
    const auto onAnswer = [=](const Network::Response& answer) {
        using Result = Network::Response::Result;
        if (answer.result != Result::Ok) {
            Log((answer.result == Result::Unreachable ? "not internet connect: " : "exception ") + answer.error);
            Call(answer.result == Result::Unreachable ? onInternetConnectError : onFail);
            return;
        }
        Log(Format("read compression data = {}", answer.bytes.size()));
        const auto reply = Unpack(answer.bytes);
        if (!reply) {
            Log("exception: the reply can't be decoded", true);
            Call(onFail);
            return;
        }
        try { // an exception in the caller's handler counts as a failure, too
            onReply(*reply);
        } catch (const std::exception& error) {
            Log(Format("exception {}", error.what()), true);
            Call(onFail);
        }
    };
    const ServerConfig& config = ServerConfig::Get();
    Network::SendTcp({.host = config.checkHost, .port = config.cloudPort, .message = std::move(message)}, onAnswer);
}
