#pragma once

#include "battle/hud/messages/message_feed.h"

namespace game {

/// Returns the parts of a line from left to right: "text", "3 name" with an icon, "*" for a sprite.
inline std::vector<std::string> PiecesOf(const HudMessageFeedLine& line) {
  std::vector<std::string> pieces;
  for (Ref<Transform> piece = line.LastSegment; piece;) {
    Ref<Transform> previous;
    if (auto text = piece->GetComponent<FeedTextSegment>()) pieces.push_back(text->Label->Content());
    if (auto name = piece->GetComponent<FeedIconSegment>()) {
      pieces.push_back(name->Icon->Names[name->Icon->SelectedIndex] + " " + name->Label->Content());
    }
    if (piece->GetComponent<FeedSpriteSegment>()) pieces.push_back("*");
    for (auto& child : piece->Children()) {
      if (auto chained = child->GetComponent<ChainedSegment>(); chained && chained->IsChained) previous = child;
    }
    piece = previous;
  }
  std::reverse(pieces.begin(), pieces.end());
  return pieces;
}

/// Returns the texts of all lines, from the oldest to the newest.
inline std::vector<std::string> LinesOf(const HudMessageFeed& feed) {
  std::vector<std::string> lines;
  for (auto& line : feed.View->Lines) {
    auto& text = lines.emplace_back();
    for (const std::string& piece : PiecesOf(*line)) text += piece;
  }
  return lines;
}

}  // namespace game
