#pragma once

/// The lessons and their films come later: until then every player counts as having seen them, or the first level would never
/// begin and the next ones would stay empty.
void TakeLessonsAsLearned();
