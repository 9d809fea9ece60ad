#pragma once

#include "practice/battle/practice_topic.h"
#include "practice/practice_words.h"

namespace game {

/// Shows messages on the displays of the people in the battle, each in the language of its reader.
class PracticeNews : public BattleTopic {
 public:
  explicit PracticeNews(PracticeBattle& battle);
  void OnStart() override;

  /// `T` is a component with a Text. Its class decides where the text appears.
  template <class T>
  void Post(std::string_view text) {
    for (const PracticeStage::Member& member : Stage.Members()) {
      if (member.KnowsBattle) PostTo<T>(member, text);
    }
  }
  template <class T>
  void PostTo(const PracticeFighter& person, std::string_view text) {
    for (const PracticeStage::Member& member : Stage.Members()) {
      if (member.Player == person.PlayerId()) PostTo<T>(member, text);
    }
  }

 private:
  template <class T>
  void PostTo(const PracticeStage::Member& member, std::string_view text) {
    Show(member.Player, Make<T>([&](auto& shown) { shown.Text = PracticeWords::Translated(member.Client, text); }));
  }
  void Show(EntityId player, ComponentPointer news);
};

}  // namespace game
