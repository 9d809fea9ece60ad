/*
 * Shares two module slots, one for each item kind, whenever the account is shared. Their
 * components are put together from names and text, which is why the kind passes through Number.
 */
#include "app/practice/named_components.h"
#include "app/practice/practice_desk.h"

namespace game {
namespace {

std::string Number(std::int64_t value) { return std::to_string(value); }

/// Slots for modules.
class UpgradeDesk : public PracticeDesk {
 public:
  using PracticeDesk::PracticeDesk;

  void ShareAccount() override {
    for (int kind : {0, 1}) {
      NamedComponents slot;
      // Joins the slot to the user's group. Kind 0 gets the entity id 300 and kind 1 gets 301.
      slot.Join("PlayerGroupComponent", PracticePlayer::UserId)
          .Add("SlotComponent")
          .Add("ItemKindComponent", {Number(kind)});
      Player.Share(300 + kind, "module slot", slot.Add("SlotFlagComponent").List);
    }
  }
};
PRACTICE_DESK(4, UpgradeDesk);

}  // namespace
}  // namespace game
