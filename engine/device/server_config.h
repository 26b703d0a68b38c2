#pragma once

#include "engine/core/fields.h"

#include <string>

/// Addresses of the game's servers, and the keys for them. Stored in `services.json` in the user's configuration folder, which is
/// created with random keys at the first start. All addresses lead to this computer until someone edits them.
struct ServerConfig {
    std::string documentServer = "http://127.0.0.1:5580"; ///< empty: no server, every request fails immediately
    std::string timeServer;                               ///< empty: the address in assets/config/TimeServer.txt
    std::string checkHost = "127.0.0.1";                  ///< answers connection checks and stores saved games
    int checkPort = 5500, cloudPort = 9000;               ///< ports of `checkHost` for connection checks and for saved games
    std::string projectKey;                               ///< 8 letters and digits
    std::string cloudKey;                                 ///< 64 hexadecimal digits
    std::string cloudVector;                              ///< 32 hexadecimal digits

    static const ServerConfig& Get();
    /// Replaces port `from` with port `to` wherever the settings name a server at `address`.
    static void Move(const std::string& address, int from, int to);
    /// `Use` replaces the settings of the file, and `Forget` makes the next `Get` read it again.
    static void Use(ServerConfig config);
    static void Forget();

    FIELDS(documentServer, timeServer, checkHost, checkPort, cloudPort, projectKey, cloudKey, cloudVector)
};
