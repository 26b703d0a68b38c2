#pragma once

#include <filesystem>
#include <string>

/// Servers for documents, the time and connection checks that run inside the game, for this machine alone. They speak the true
/// protocols, so the game can't tell.
namespace Servers {
constexpr int DocumentPort = 5580, CheckPort = 5500;

struct Behaviour {
    std::filesystem::path documents; ///< the folder of the documents; empty: assets/remote
    float delay = 0;                 ///< seconds before each answer
    bool breaksDocuments = false;    ///< cuts them in half
    int echoes = -1;                 ///< answers so many datagrams, then none; -1: all
};

/// Listens at a loopback address; others are refused. Where somebody else has the usual ports it takes the next, and `Services`
/// leads there.
bool Start(const std::string& address = "127.0.0.1");
void Stop();
/// Where the player's browser finds the pages among the documents. Starts the servers if they don't run.
std::string Site();
void Behave(Behaviour behaviour);
/// The whole reply to a request for a document. Belongs to the network's thread while the servers run.
std::string Answer(std::string_view head);
}
