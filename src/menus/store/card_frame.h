#pragma once

#include "ui/building/ui_tree.h"

namespace game {

/// What all cards of the store are made of: a picture on a field above, words below it, and a price at the lower edge.
/// The card can be clicked as a whole.
struct CardFrame {
  static constexpr float PictureSize = 64;

  static void Add(GameObject& card);
  static GameObject& AddField(GameObject& card);                             // takes the room that the words leave
  static Ref<SpriteByKeyImage> AddPicture(GameObject& field);                // in its middle
  static void ShowPicture(SpriteByKeyImage& picture, std::string_view key);  // currencies have their colour
  static void PlaceAlong(RectTransform::Edge edge, GameObject& line);        // inside of a field
  static GameObject& AddWords(GameObject& card);
  static GameObject& AddTag(GameObject& words);  // for prices
  static Ref<Text> AddPrice(GameObject& tag, std::string_view name);

  // For lines of any panel.
  static void AddSign(GameObject& line, std::string_view icon, const Color& color);
  static Ref<Text> AddFact(GameObject& panel, std::string_view name, std::string_view caption);  // behind its caption
  static Ref<Text> AddTime(GameObject& parent);  // that is left, behind a clock; its parent is the line
};

}  // namespace game
