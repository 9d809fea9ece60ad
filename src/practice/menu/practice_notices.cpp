#include "account/login/login_systems.h"
#include "account/notices/entity_card.h"
#include "account/notices/notice_cards.h"
#include "menus/competitions/timed_entry_rules.h"
#include "menus/daily/card_states.h"
#include "menus/home/notice_screen.h"
#include "model/rooms/party_events.h"
#include "model/user/user_components.h"
#include "practice/practice_stock.h"

namespace game {

namespace {

struct Notice {
  const char *Title, *Text;
  int Level = 0;      // lowest level that can open the notice
  int Battles = 0;    // the notice appears after this number of battles
  EntityId Item = 0;  // item that the notice is about
  const char* Picture = "";
};
constexpr Notice Notices[] = {
    {"Practice is free", "Nothing is lost here: try each vehicle against moving targets."},
    {"Siege hull", "It can take a lot of hits, but turns slowly.", 6, 0, PracticeStock::SiegeHull,
     "Pictures/SiegeHull"},
    {"Your savings group", "Battles bring cells. Once all members have ten, you get a crate.", 0, 2}};

/// Shares notices. The home screen shows those that the player has not marked as read. From the first battle on, the
/// window "News" lists all of them. Players who want no news get no notices.
class NoticeDesk : public PracticeDesk {
 public:
  explicit NoticeDesk(PracticePlayer& player) : PracticeDesk(player) {
    Answer<NoticesOpenedEvent>([this](auto&, auto&) { MarkRead(); });
    Answer<SettingChangedEvent>([this](auto& change, auto&) { choice = change.Value; });
  }

  bool AnswersStrangers() const override { return true; }  // the registration form asks whether the player wants news
  void ShareAccount() override {
    news = Player.Kept<News>();
    wish = Player.Kept<Wish>();
    if (choice && Player.IsNew) wish->IsNewsWanted = *choice;
    for (int i = 0; i < std::ssize(Notices); ++i) {
      if (news->Count >= Notices[i].Battles) ShareNotice(i);
    }
    TellUnread();
  }

  void OnBattleFought(const IdLookupTables&) override {
    const int battles = ++news->Count;
    for (int i = 0; i < std::ssize(Notices); ++i) {
      if (battles == Notices[i].Battles) ShareNotice(i);
      if (battles == 1 && Client.Find(FirstNotice + i)) Client.Add(Client.Get(FirstNotice + i), Make<NoticeFilter>());
    }
    TellUnread();
  }

 private:
  static constexpr EntityId FirstNotice = 950;

  struct News {
    int Count = 0;       // battles
    std::set<int> Read;  // indices of notices
    RECORD(Count, Read)
  };

  struct Wish {
    bool IsNewsWanted = true;
    RECORD(IsNewsWanted)
  };

  void ShareNotice(int number) {
    if (!wish->IsNewsWanted) return;
    const Notice& notice = Notices[number];
    std::vector<ComponentPointer> components{
        Make<NameTextComponent>([&](auto& name) { name.Text = Words(notice.Title); }),
        Make<NoticeLinesComponent>([&](auto& lines) { lines.Lines = {Words(notice.Text)}; }),
        Make<NoticeOrderComponent>([=](auto& order) { order.Key = number; })};
    if (!news->Read.contains(number))
      components.push_back(Make<NoticeRange>([](auto& range) { range.Max = 100; }));   // shows it on the home screen
    if (news->Count > notice.Battles) components.push_back(Make<NoticeSeenMarker>());  // only the title is shown
    if (news->Count > 0) components.push_back(Make<NoticeFilter>());
    if (notice.Level > 0)
      components.push_back(Make<NoticeThresholdComponent>([&](auto& least) { least.Level = notice.Level; }));
    if (*notice.Picture)
      components.push_back(Make<NoticePictureComponent>([&](auto& picture) { picture.Name = notice.Picture; }));
    if (notice.Item != 0)
      components.push_back(Make<CardReferenceComponent>([&](auto& item) { item.Card = notice.Item; }));
    Player.Share(FirstNotice + number, "notice", std::move(components));
  }

  /// Sends the unread notices, which the bell counts. New players have no bell before their first battle.
  void TellUnread() {
    std::vector<EntityId> unread;
    for (int i = 0; i < std::ssize(Notices); ++i) {
      if (Client.Find(FirstNotice + i) && !news->Read.contains(i)) unread.push_back(FirstNotice + i);
    }
    ServerEntity& user = Player.User();
    const bool isCounted = user.HasComponentOf<NoticeListComponent>();
    Client.Mark<NoticeListComponent>(user, news->Count > 0 && !unread.empty(),
                                     [&](auto& list) { list.Entries = unread; });
    if (!isCounted || unread.empty()) return;
    user.GetComponentOf<NoticeListComponent>().Entries = unread;
    TellUser(Make<NoticeListEvent>([&](auto& list) { list.Entries = unread; }));
  }

  void MarkRead() {
    for (int i = 0; i < std::ssize(Notices); ++i) {
      ServerEntity* notice = Client.Find(FirstNotice + i);
      if (notice && news->Read.insert(i).second) Client.Remove<NoticeRange>(*notice);
    }
    TellUnread();
  }

  std::shared_ptr<News> news;
  std::shared_ptr<Wish> wish;
  std::optional<bool> choice;  // in the registration form; empty unless the player has changed the setting
};
PRACTICE_DESK(12, NoticeDesk);

}  // namespace

}  // namespace game
