#include "game/services/tarvolo_cloud_save_wrapper.h"

#include "engine/core/log.h"
#include "engine/device/server_config.h"
#include "engine/net/codec.h"
#include "engine/store/json.h"
#include "game/data/progress/profile.h"
#include "game/services/server_send_data.h"

COMPONENT(TarvoloCloudSaveWrapper)

using Tarvolo_Cloud_Save::UserCloudSave;

namespace {
/// The sections of the saved game that move to another device.
struct SaveData : Progress::Sections {
    using FieldsBase = void;
    void VisitFields(FieldVisitor& visitor) { Visit(visitor, Names::Cloud); }
};

void WriteLog(const std::string& text) { Log::Info("Tarvolo Cloud Save => {}", text); }

ServerSendData::Callback LogAndCall(const char* text, ServerSendData::Callback callback) {
    return [text, callback = std::move(callback)] {
        WriteLog(text);
        if (callback) callback();
    };
}

/// Shortens an id for the log: anyone who knows all of it could take the saved game.
std::string EndOf(const std::string& id) { return id.size() > 4 ? "..." + id.substr(id.size() - 4) : id; }

std::string NewGuid() {
    std::string bytes = Codec::RandomBytes(16);
    bytes[6] = char((bytes[6] & 0x0F) | 0x40); // marks the id as random (GUID version 4)
    bytes[8] = char((bytes[8] & 0x3F) | 0x80);
    std::string guid = Codec::ToHex(bytes);
    for (const size_t position : {20, 16, 12, 8}) guid.insert(position, "-");
    return guid;
}
}

void TarvoloCloudSaveWrapper::Init() {
    auto& id = Progress::settings().idUser;
    if (id.value_or("").empty()) id = NewGuid();
    InitFromUserId(*id);
}

void TarvoloCloudSaveWrapper::InitFromUserId(const std::string& id) {
    WriteLog("Click to cloud save " + EndOf(id));
    ServerSendData::Instance().Initializaation(ServerConfig::Get().projectKey, id);
}

void TarvoloCloudSaveWrapper::SendCloudSave(Callback saveComplete, Callback saveError, Callback saveErrorNoInternet) {
    Send(Json::Write(SaveData{Progress::sections()}), std::move(saveComplete), std::move(saveError), std::move(saveErrorNoInternet));
}

void TarvoloCloudSaveWrapper::SendCloudSaveDataNull(Callback saveComplete, Callback saveError, Callback saveErrorNoInternet) {
    Send(std::nullopt, std::move(saveComplete), std::move(saveError), std::move(saveErrorNoInternet));
}

void TarvoloCloudSaveWrapper::Send(std::optional<std::string> text, Callback saveComplete, Callback saveError, Callback saveErrorNoInternet) {
    ServerSendData::Instance().SaveCloudSave(std::move(text), LogAndCall("cloudSave save in server", std::move(saveComplete)),
                                             LogAndCall("cloudSave not save in server", std::move(saveError)),
                                             LogAndCall("cloud save error No Internet", std::move(saveErrorNoInternet)));
}

void TarvoloCloudSaveWrapper::GetCloudSave(std::function<void(bool)> success, Callback error, Callback errorNoInternet,
                                           std::function<bool()> mayReplace) {
    const auto receive = [success = std::move(success), mayReplace = std::move(mayReplace)](const UserCloudSave* save) {
        const bool ok = Instance().Receive(save, mayReplace);
        if (success) success(ok);
    };
    ServerSendData::Instance().GetCloudSave(receive, LogAndCall("cloud save error", std::move(error)),
                                            LogAndCall("cloud save error No Internet", std::move(errorNoInternet)));
}

bool TarvoloCloudSaveWrapper::Receive(const UserCloudSave* save, const std::function<bool()>& mayReplace) {
    _userNotCloudSave = !save;
    if (!save) {
        WriteLog("cloud save is empty");
        return true;
    }
    const size_t length = save->userSaveJson.value_or("").size();
    WriteLog(Format("get cloud save complete. {} bytes", length));
    if (length > 0 && (!mayReplace || mayReplace())) CloudDataSave(*save);
    return length > 0;
}

void TarvoloCloudSaveWrapper::CloudDataSave(const UserCloudSave& user) {
    SaveData data;
    std::string reason;
    if (!Json::ReadExternal(user.userSaveJson.value_or(""), data, reason)) throw std::runtime_error("the fetched game can't be read: " + reason);
    struct MakeMissing : FieldVisitor {
        void Field(const char*, void* value, const Type& type) override {
            if (!type.inner(value)) type.make(value);
        }
    } makeMissing;
    data.VisitFields(makeMissing);
    Progress::Replace(data);
    Progress::Save();
}

void TarvoloCloudSaveWrapper::DeleteCloud() {
    ServerSendData::Instance().DeleteSave(LogAndCall("On Complete Delete Cloud Save", {}), LogAndCall("cloud save error", {}),
                                          LogAndCall("cloud save error No Internet", {}));
}
