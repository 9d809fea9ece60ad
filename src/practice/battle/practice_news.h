#pragma once

#include "practice/battle/practice_topic.h"
#include "practice/practice_words.h"

namespace game {

/// Shows messages on the displays of the people in the battle, each in the language of its reader.
class PracticeNews : public BattleTopic {
 public:
  explicit PracticeNews(PracticeBattle& battle);
  void OnReady() override;
  void OnStart() override;
  void OnJoin(PracticeFighter& person) override;
  void OnLoss(PracticeFighter& victim) override;

  /// `T` is a component with a Text. Its class decides where the text appears.
  template <class T>
  void Post(std::string_view text) {
    for (const PracticeStage::Member& member : Stage.Members()) {
      if (member.KnowsBattle) PostTo<T>(member, text);
    }
  }
  template <class T>
  void PostTo(const PracticeFighter& person, std::string_view text) {
    if (const PracticeStage::Member* member = Stage.MemberOf(person.PlayerId())) PostTo<T>(*member, text);
  }
  /// Shows important news to all people in a popup.
  void Announce(std::string_view text);

 private:
  void Chat(const std::string& text, bool isForSide);
  void AnswerPrivately(const PracticeFighter& person);
  std::string_view Hint() const;  // how to win
  void Welcome(const PracticeFighter& person);
  void RemindOfKeys(const PracticeFighter& person);
  template <class T>
  void PostTo(const PracticeStage::Member& member, std::string_view text) {
    Show(member.Player, Make<T>([&](auto& shown) { shown.Text = PracticeWords::Translated(member.Client, text); }));
  }
  void Show(EntityId player, ComponentPointer news);

  bool hasStarted = false;
};

}  // namespace game
