#include "engine/core/files.h"

#include "engine/core/log.h"

#include <atomic>
#include <cerrno>
#include <cstdlib>
#include <fcntl.h>
#include <fstream>
#include <pwd.h>
#include <system_error>
#include <unistd.h>

namespace fs = std::filesystem;

namespace Files {
namespace {
std::string Variable(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

/// The user's home folder, even if a launcher hasn't set HOME. Otherwise saved games would end up in the working directory.
std::string Home() {
    if (std::string home = Variable("HOME"); !home.empty()) return home;
    static const std::string known = [] {
        const passwd* user = ::getpwuid(::getuid());
        return std::string(user ? user->pw_dir : "");
    }();
    return known;
}

/// The folder with this run's temporary copies of the user's files; an empty path if the run uses the originals. The path object is
/// never destroyed, since it may be read during exit.
fs::path& Copies() {
    static fs::path& folder = *new fs::path();
    return folder;
}

fs::path UserFolder(const char* xdg, const char* fallback, const char* below) {
    const std::string home = Variable("AUTOVORE_HOME");
    const fs::path own = Variable(xdg); // ignored if relative, since it would depend on the working directory
    const fs::path folder = !home.empty() ? fs::path(home) / below : own.is_absolute() ? own / "autovore" : fs::path(Home()) / fallback / "autovore";
    std::error_code error;
    fs::create_directories(folder, error);
    if (error) Log::Error("{} can't be made: {}", folder.string(), error.message());
    return folder;
}

fs::path FindAssets() {
    if (const std::string own = Variable("AUTOVORE_ASSETS"); !own.empty()) return own;
    std::error_code error;
    for (fs::path folder = fs::read_symlink("/proc/self/exe", error).parent_path();; folder = folder.parent_path()) {
        if (fs::is_directory(folder / "assets", error)) return folder / "assets";
        if (folder == folder.parent_path()) return "assets";
    }
}
}

const fs::path& Assets() {
    static const fs::path assets = FindAssets();
    return assets;
}

fs::path Data() { return Copies().empty() ? UserFolder("XDG_DATA_HOME", ".local/share", "data") : Copies() / "data"; }
fs::path Config() { return Copies().empty() ? UserFolder("XDG_CONFIG_HOME", ".config", "config") : Copies() / "config"; }
fs::path Cache() { return UserFolder("XDG_CACHE_HOME", ".cache", "cache"); }

void UseTemporaryCopies() {
    std::error_code missing;
    const fs::path around = fs::temp_directory_path(missing);
    std::string folder = ((missing ? "/tmp" : around) / "autovore-XXXXXX").string();
    if (!::mkdtemp(folder.data())) Log::Error("{} can't be made, so nothing is kept", folder);
    const auto copy = [&](const fs::path& own, const char* name) {
        const fs::path target = fs::path(folder) / name;
        std::error_code error;
        fs::create_directory(target, error);
        fs::copy(own, target, fs::copy_options::recursive, error);
        if (error) Log::Error("{} can't be copied: {}", own.string(), error.message()); // the game can run without these files
    };
    copy(Data(), "data");
    copy(Config(), "config");
    Copies() = folder;
    std::atexit([] {
        std::error_code error;
        fs::remove_all(Copies(), error);
    });
}

std::optional<std::string> Read(const fs::path& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) return std::nullopt;
    std::string text;
    char piece[65536];
    while (file.read(piece, sizeof piece), file.gcount() > 0) text.append(piece, size_t(file.gcount()));
    if (file.bad()) return std::nullopt; // the path is a folder, or the disk failed midway
    return text;
}

namespace {
std::atomic<bool> isDiskFull = false;

/// Logs a failed write. A full disk is logged only once, since dozens of files may fail.
void TellOfFailure(const fs::path& path, int reason) {
    const bool isFull = reason == ENOSPC || reason == EDQUOT;
    if (!isFull) Log::Error("{} can't be written", path.string());
    else if (!isDiskFull.exchange(true)) Log::Error("The disk is full: {} can't be written, nor can others", path.string());
}

bool Replace(const fs::path& path, std::string_view bytes, bool isSynced) {
    const fs::path temporary = path.string() + ".new";
    const int file = ::open(temporary.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    bool ok = file >= 0;
    while (ok && !bytes.empty()) {
        const ssize_t written = ::write(file, bytes.data(), bytes.size());
        if (written < 0 && errno == EINTR) continue;
        ok = written > 0;
        if (ok) bytes.remove_prefix(size_t(written));
    }
    ok = ok && (!isSynced || ::fsync(file) == 0);
    if (file >= 0) ok = ::close(file) == 0 && ok;
    ok = ok && ::rename(temporary.c_str(), path.c_str()) == 0;
    if (!ok) {
        TellOfFailure(path, errno);
        ::unlink(temporary.c_str());
        return false;
    }
    if (!isSynced) return true;
    isDiskFull = false;
    for (const fs::path& what : {path, path.has_parent_path() ? path.parent_path() : fs::path(".")}) {
        const int named = ::open(what.c_str(), O_RDONLY | O_CLOEXEC);
        if (named < 0) continue;
        ::fsync(named); // otherwise a power cut could undo the rename, or on a USB stick lose the content
        ::close(named);
    }
    return true;
}
}

bool Write(const fs::path& path, std::string_view bytes) { return Replace(path, bytes, true); }
bool WriteUnsynced(const fs::path& path, std::string_view bytes) { return Replace(path, bytes, false); }

bool Exists(const fs::path& path) {
    std::error_code error;
    return fs::exists(path, error);
}

bool IsPlainName(std::string_view name) {
    return !name.empty() && name != "." && name != ".." && name.find_first_of(std::string_view("/\\\0", 3)) == std::string_view::npos;
}
}
