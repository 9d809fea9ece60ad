#pragma once

#include "practice/battle/practice_topic.h"

namespace game {

/// Shows messages on the human player's display.
class PracticeNews : public BattleTopic {
 public:
  explicit PracticeNews(PracticeBattle& battle);
  void OnStart() override;

  /// `T` is a component with a Text. Its class decides where the text appears.
  template <class T>
  void Post(const std::string& text) {
    Show({Make<T>([&](auto& shown) { shown.Text = text; })});
  }

 private:
  void Show(std::vector<ComponentPointer> news);
};

}  // namespace game
