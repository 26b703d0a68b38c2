#pragma once

#include "engine/core/fields.h"

#include <string>

/// Where the game's servers are and the keys to them. Stands in `services.json` in the user's configuration folder, which is
/// made with keys of its own at the first start. Everything leads to this machine until somebody changes it.
struct Services {
    std::string documentServer = "http://127.0.0.1:5580"; ///< empty: none, every request fails at once
    std::string timeServer;                               ///< empty: as assets/config/TimeServer.txt says
    std::string checkHost = "127.0.0.1";                  ///< answers datagrams and keeps saved games
    int checkPort = 5500, cloudPort = 9000;               ///< where it does
    std::string projectKey;                               ///< 8 letters and digits
    std::string cloudKey;                                 ///< 64 hexadecimal digits
    std::string cloudVector;                              ///< 32 hexadecimal digits

    static const Services& Get();
    /// What leads to one port of that address leads to another from now on.
    static void Move(const std::string& address, int from, int to);
    /// Takes others in place of the file's, or the file's again, for tests.
    static void Use(Services services);
    static void Forget();

    FIELDS(documentServer, timeServer, checkHost, checkPort, cloudPort, projectKey, cloudKey, cloudVector)
};
