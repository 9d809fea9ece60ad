#pragma once

#include "framework/component.h"
#include "platform/core/color.h"
#include "ui/looks/ui_surface.h"

namespace game {

/// Receives the short texts of the battle.
struct IHudMessageSink {
  virtual ~IHudMessageSink() = default;
  virtual void Post(std::string_view text) = 0;
  virtual void Clear() = 0;
};
/// On a feed of the battle display: the object that receives the texts for this feed.
struct HudMessageSinkComponent : Behaviour, IComponent {
  Ref<IHudMessageSink> Sink;
  FIELDS(Behaviour, Sink)
};

/// The colours of players' names, by side.
struct TeamColourSet : Behaviour, IComponent {
  Color Neutral = UiSurface::Text, Team1 = UiSurface::Friend, Team2 = UiSurface::Foe;
  FIELDS(Behaviour, Neutral, Team1, Team2)
};

/// Formats players' names inside messages. The token "⟦3:FF8000:Name⟧" is a coloured name next to icon number 3.
struct HudNameFormat {
  static constexpr std::string_view Opening = "⟦", Separator = ":", Closing = "⟧";
  static constexpr std::string_view Subject = "{name}";  // placeholder for the name in templates
  static constexpr int IconCount = 20;                   // number of icons for players

  struct Part {
    std::string_view Placeholder;
    std::string Text;
  };
  /// Replaces all placeholders in one pass, so that inserted texts are not searched for placeholders.
  static std::string Fill(std::string_view text, std::initializer_list<Part> parts);

  static std::string Token(int icon, const Color& colour, std::string_view name);
  static std::string PlainName(std::string_view name);  // without characters that have a meaning in messages
  static std::string ColourTag(std::string_view text, std::string_view placeholder, int icon, std::string_view name,
                               const Color& colour);
  static const Color& TeamColour(std::uint8_t team, const TeamColourSet& colours);
  template <class T>
  static Ref<T> LinkedComponent(const Component& component) {
    return component.GetComponent<T>();
  }
};

}  // namespace game
