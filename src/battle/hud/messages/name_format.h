#pragma once

#include "framework/component.h"
#include "platform/core/color.h"
#include "ui/looks/ui_surface.h"

namespace game {

/// Takes the short texts of the battle.
struct IHudMessageSink {
  virtual ~IHudMessageSink() = default;
  virtual void Post(std::string_view text) = 0;
  virtual void Clear() = 0;
};
/// Says where the texts of an entity of the display go.
struct HudMessageSinkComponent : Behaviour, IComponent {
  Ref<IHudMessageSink> Sink;
  FIELDS(Behaviour, Sink)
};

/// Colours of names.
struct TeamColourSet : Behaviour, IComponent {
  Color Neutral = UiSurface::Text, Team1 = UiSurface::Friend, Team2 = UiSurface::Foe;
  FIELDS(Behaviour, Neutral, Team1, Team2)
};

/// Names inside of messages. A token "⟦3:FF8000:Name⟧" is a name in a colour beside the icon of that number.
struct HudNameFormat {
  static constexpr std::string_view Opening = "⟦", Separator = ":", Closing = "⟧";
  static constexpr std::string_view Subject = "{name}";  // where a template has the name
  static constexpr int IconCount = 20;                   // of players

  struct Part {
    std::string_view Placeholder;
    std::string Text;
  };
  /// Fills all placeholders at once, so that no text that was put in is searched for another one.
  static std::string Fill(std::string_view text, std::initializer_list<Part> parts);

  static std::string Token(int icon, const Color& colour, std::string_view name);
  static std::string PlainName(std::string_view name);  // without what has a meaning in messages
  static std::string ColourTag(std::string_view text, std::string_view placeholder, int icon, std::string_view name,
                               const Color& colour);
  static const Color& TeamColour(std::uint8_t team, const TeamColourSet& colours);
  template <class T>
  static Ref<T> LinkedComponent(const Component& component) {
    return component.GetComponent<T>();
  }
};

}  // namespace game
