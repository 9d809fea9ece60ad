/*
 * Converts the result of an update to and from a small XML document, and names and writes the file
 * that carries it between the new build and the updated game. ReadFrom and ToText must agree on
 * the element names.
 */
#include "app/launcher/launcher_settings.h"

#include "platform/machine/files.h"
#include "services/application/command_line.h"
#include "services/files/xml.h"

namespace game {

// Checks the root's name and the success value before assigning, so a refused document leaves this
// object unchanged. Only the exact words "true" and "false" pass; "True" or "1" throws.
void LauncherSettings::ReadFrom(std::string_view document) {
  XmlElement root = XmlElement::Parse(document);
  std::string success = root.TextOf("Success");
  if (root.Name != "LauncherSettings" || (success != "true" && success != "false")) {
    throw FormatError("expected LauncherSettings with Success true or false");
  }
  *this = {success == "true", root.TextOf("Version"), root.TextOf("Error"), root.TextOf("Details")};
}

std::string LauncherSettings::ToText() const {
  XmlElement root{.Name = "LauncherSettings"};
  root.Children = {{.Name = "Success", .Text = Success ? "true" : "false"},
                   {.Name = "Version", .Text = Version},
                   {.Name = "Error", .Text = Error},
                   {.Name = "Details", .Text = Details}};
  return root.ToText();
}

std::filesystem::path LauncherSettingsFile::In(const std::filesystem::path& installation) {
  return installation / CommandLineKeys::StatusFileName;
}

void LauncherSettingsFile::Save(const std::filesystem::path& file, const LauncherSettings& settings) {
  Guarded({}, [&] { File::WriteAllText(file, settings.ToText()); });
}

}  // namespace game
