#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

namespace test {

/// Returns what would disturb a player on the current screen: controls outside the window or under other graphics,
/// texts that overlap, and texts that are hard to read. Graphics behind a popup, or scrolled out of a list, are fine.
/// With `frame`, graphics that fade or move during this frame are not checked.
std::vector<std::string> ScreenFaults(const std::function<void()>& frame = {});

/// Saves a picture of the screen, and a text file with the position of each rectangle. Compare the text files with
/// `diff` to see what a change has moved.
void DrawScreen(const std::filesystem::path& png);

/// Reports each fault as a test failure, and then saves the screen under this name. With `SCREENS=folder`, the screen
/// is always saved.
void CheckScreen(const std::string& name, const std::function<void()>& frame = {});

}  // namespace test
