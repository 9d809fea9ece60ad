#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace test {

/// What a person would stumble over on the screen as it stands: controls that lie outside of the window or under
/// something else, and texts that cover each other. What a popup covers, or a list has scrolled away, is well.
std::vector<std::string> ScreenFaults();

/// Writes the screen's rectangles and texts as a picture.
void DrawScreen(const std::filesystem::path& svg);

/// Fails for each fault, and then draws the screen under this name. With `SCREENS=folder` it is drawn in any case.
void CheckScreen(const std::string& name);

}  // namespace test
