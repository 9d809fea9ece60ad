#pragma once

#include "ui/building/ui_tree.h"

namespace game {

/// Builds the parts of the store's cards: a field with a picture at the top, texts below, and a price at the bottom.
/// The whole card is a button.
struct CardFrame {
  static constexpr float PictureSize = 64;

  static void Add(GameObject& card);
  static GameObject& AddField(GameObject& card);                             // fills the space above the texts
  static Ref<SpriteByKeyImage> AddPicture(GameObject& field);                // in the middle of the field
  static void ShowPicture(SpriteByKeyImage& picture, std::string_view key);  // colours the pictures of currencies
  static void PlaceAlong(RectTransform::Edge edge, GameObject& line);        // places a line at an edge of its field
  static GameObject& AddWords(GameObject& card);
  static GameObject& AddTag(GameObject& words);  // background for prices
  static Ref<Text> AddPrice(GameObject& tag, std::string_view name);

  // The functions below also work outside of cards.
  static void AddSign(GameObject& line, std::string_view icon, const Color& color);
  // Adds a caption and returns the text after it.
  static Ref<Text> AddFact(GameObject& panel, std::string_view name, std::string_view caption);
  static Ref<Text> AddTime(GameObject& parent);  // adds a clock icon and returns the text for the remaining time
};

}  // namespace game
