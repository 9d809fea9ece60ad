#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

namespace test {

/// What a person would stumble over on the screen as it stands: controls that lie outside of the window or under
/// something else, texts that others cover, and those that can hardly be read. What a popup covers, or a list has
/// scrolled away, is well.
/// With a frame to pass, what fades or moves in it is not judged yet.
std::vector<std::string> ScreenFaults(const std::function<void()>& frame = {});

/// Beside the picture stands a text with the place of each rectangle: `diff` tells what a change has moved.
void DrawScreen(const std::filesystem::path& png);

/// Fails for each fault, and then draws the screen under this name. With `SCREENS=folder` it is drawn in any case.
void CheckScreen(const std::string& name, const std::function<void()>& frame = {});

}  // namespace test
