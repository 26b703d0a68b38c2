#pragma once

#include <filesystem>
#include <string>

/// Local servers for documents, the time and connection checks, which run inside the game. They speak the real protocols, so the rest
/// of the game treats them like remote ones.
namespace Servers {
constexpr int DocumentPort = 5580, CheckPort = 5500;

struct Options {
    std::filesystem::path documents; ///< the folder of the documents; empty: assets/remote
    float delay = 0;                 ///< seconds before each response
    bool breaksDocuments = false;    ///< sends only the first half of each document
    int echoes = -1;                 ///< number of connection checks to answer before falling silent; -1: all
};

/// Listens on a loopback address; any other is refused. If the usual ports are taken, it uses the next free ones and changes
/// `ServerConfig` accordingly.
bool Start(const std::string& address = "127.0.0.1");
void Stop();
/// Returns the address of the game's own web pages, for the player's browser. Starts the servers if they aren't running.
std::string Site();
void Configure(Options options);
/// Returns the full HTTP response to a request. Call it only on the network thread while the servers are running.
std::string RespondTo(std::string_view head);
}
