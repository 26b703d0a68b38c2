#pragma once

/// Lets the physics library keep the memory that it gives back: steps ask for the same small pieces over and over. To be
/// called before anything else of the library is made; on the main loop's thread alone.
void UseMemoryAgain();
