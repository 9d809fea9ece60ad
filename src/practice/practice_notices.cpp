/*
 * Gives the player short notices, two at sign-in and a third one after the second battle. The
 * number of battles is a kept record: ShareAccount fetches it, so it must run before
 * OnBattleFought, and uses it to tell which notices the player has seen before.
 */
#include "account/notices/entity_card.h"
#include "account/notices/notice_cards.h"
#include "model/items/item_components.h"
#include "model/user/user_components.h"
#include "practice/practice_desk.h"

namespace game {

namespace {

/// Shares the notices of the home screen.
class NoticeDesk : public PracticeDesk {
 public:
  using PracticeDesk::PracticeDesk;

  void ShareAccount() override {
    battles = Player.Kept<Battles>();
    ShareNotice(950, "Practice is free", "Nothing is lost here: try each vehicle against moving targets.", 0,
                battles->Count > 0);
    ShareNotice(951, "Siege hull", "It can take a lot of hits, but turns slowly.", 6);
    // At a later sign-in the notice was already shared after the second battle, so it comes back
    // as seen.
    if (battles->Count >= SavingBegins) ShareSavings(true);
  }

  void OnBattleFought(const IdLookupTables&) override {
    // Tests for equality, so the notice is shared once, when the count goes from 1 to 2.
    if (++battles->Count == SavingBegins) ShareSavings(false);
  }

 private:
  struct Battles {
    int Count = 0;
    RECORD(Count)
  };
  static constexpr int SavingBegins = 2;

  void ShareSavings(bool isSeen) {
    ShareNotice(952, "Your savings group", "Battles bring cells. Once all members have ten, you get a crate.", 0,
                isSeen);
  }
  /// Shares a notice. If the player read the notice at an earlier sign-in, only its title is shown.
  void ShareNotice(EntityId id, const char* title, const char* text, int level, bool isSeen = false) {
    std::vector<ComponentPointer> components{
        Make<NameTextComponent>([&](auto& name) { name.Text = Words(title); }),
        Make<NoticeLinesComponent>([&](auto& notice) { notice.Lines = {Words(text)}; }),
        Make<NoticeOrderComponent>([&](auto& order) { order.Key = static_cast<std::int32_t>(id); }),
        Make<NoticeRange>([](auto& range) { range.Max = 100; })};
    if (isSeen) components.push_back(Make<NoticeSeenMarker>());
    // Level 0 means that the notice has no threshold.
    if (level > 0) components.push_back(Make<NoticeThresholdComponent>([&](auto& least) { least.Level = level; }));
    Player.Share(id, "notice", std::move(components));
  }

  std::shared_ptr<Battles> battles;
};
PRACTICE_DESK(12, NoticeDesk);

}  // namespace

}  // namespace game
