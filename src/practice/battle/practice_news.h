#pragma once

#include "practice/battle/practice_topic.h"
#include "practice/practice_words.h"

namespace game {

/// Shows messages on the human player's display.
class PracticeNews : public BattleTopic {
 public:
  explicit PracticeNews(PracticeBattle& battle);
  void OnStart() override;

  /// `T` is a component with a Text. Its class decides where the text appears.
  template <class T>
  void Post(std::string_view text) {
    Show(Make<T>([&](auto& shown) { shown.Text = PracticeWords::Translated(Client, text); }));
  }

 private:
  void Show(ComponentPointer news);
};

}  // namespace game
