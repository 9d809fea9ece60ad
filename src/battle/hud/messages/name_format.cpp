/*
 * Builds the texts of messages with players' names in them. Names are stripped of special
 * characters before they become part of a token, and Fill inserts the finished token into a
 * template.
 */
#include "battle/hud/messages/name_format.h"

namespace game {

std::string HudNameFormat::Fill(std::string_view text, std::initializer_list<Part> parts) {
  std::string filled;
  while (!text.empty()) {
    // Parts are tried in their given order, so a placeholder that begins with another one must
    // come first. None may be empty: it would match everywhere and remove nothing, and the loop
    // would not end.
    auto part = std::find_if(parts.begin(), parts.end(),
                             [&](const Part& candidate) { return text.starts_with(candidate.Placeholder); });
    if (part != parts.end())
      filled += part->Text;
    else
      filled += text.front();
    text.remove_prefix(part != parts.end() ? part->Placeholder.size() : 1);
  }
  return filled;
}

std::string HudNameFormat::PlainName(std::string_view name) {
  std::string plain(name);
  // Otherwise a name could end its token early or add fields to it: "A:B⟧" becomes "AB".
  for (std::string_view special : {Opening, Separator, Closing, std::string_view("<")}) {
    plain = ReplaceAll(plain, special, "");
  }
  return plain;
}

std::string HudNameFormat::Token(int icon, const Color& colour, std::string_view name) {
  if (icon < 1 || icon > IconCount) return PlainName(name);  // the feed can only read tokens with a valid icon
  std::string token(Opening);
  token.append(platform::ToText(icon)).append(Separator).append(ColorUtility::ToHtmlStringRGB(colour));
  return token.append(Separator).append(PlainName(name)).append(Closing);
}

std::string HudNameFormat::ColourTag(std::string_view text, std::string_view placeholder, int icon,
                                     std::string_view name, const Color& colour) {
  return Fill(text, {{placeholder, Token(icon, colour, name)}});
}

const Color& HudNameFormat::TeamColour(std::uint8_t team, const TeamColourSet& colours) {
  return team == 1 ? colours.Team1 : team == 2 ? colours.Team2 : colours.Neutral;
}

}  // namespace game
