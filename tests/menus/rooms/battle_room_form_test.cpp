/*
 * Checks the form that creates or edits a battle room, the settings it remembers and the panel for
 * room codes. Without a room the form starts from the last saved settings, limited to what the
 * user may choose; with RoomSettingsComponent on a room it shows that room's rules and only its
 * owner can change them. Pressing a button ends in an event to the server or in a message, and the
 * tests count these events to tell the two apart.
 */
#include "menus/rooms/battle_room_form.h"

#include "content/pictures/sprite_by_key_image.h"
#include "menus/account/user_level_view.h"
#include "menus/rooms/room_code_panel.h"
#include "menus/settings/content_world.h"
#include "model/battle/mode_rules.h"
#include "model/items/entity_looks.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "ui/dropdowns/dropdown.h"
#include "ui/menu/screen_state.h"
#include "ui/numbers/resource_counter.h"
#include "ui/text_input/input_field_adapter.h"

using namespace game;
using namespace test;
using testing::ElementsAre;

namespace {

using enum BattleModeKind;

class BattleRoom : public ContentTest {
 protected:
  BattleRoom() : ContentTest({"BattleRoomFormSystem", "RoomCodeSystem"}) {
    ConfigMap& access = *Injected<IConfigProvider>()->GetConfig("menu/room_form")->GetEntries("access").Map();
    // Replaces the table of mode access before a form is built, so the modes offered do not depend
    // on the stored configuration.
    access["modes"] = std::make_shared<ConfigMap>(ConfigMap{{"4", "1"}});
    user.AddComponentOf<CurrentUserComponent>();
    CurrentUser::SetEntity(user.Share());
    // The payment test depends on this amount: a price of 100 can just be paid, 101 cannot.
    user.AddComponentOf<PrimaryBalanceComponent>().Amount = 100;
  }

  IEntity& AddMap(const std::string& name, std::vector<BattleModeKind> modes, bool isOpen = true) {
    IEntity& map = Engine().CreateEntity(name);
    map.AddComponentOf<NameTextComponent>().Text = name;
    map.AddComponentOf<MapModesComponent>().Modes = std::move(modes);
    // A map without this marker is kept from ordinary users but offered to a user with
    // TesterPrivilegeMarker.
    if (isOpen) map.AddComponentOf<MapOpenMarker>();
    return map;
  }
  static std::vector<std::string> OptionsOf(const Ref<OptionDropdown>& dropdown) {
    std::vector<std::string> texts;
    for (const Boxed& option : dropdown->Model->Options()) texts.push_back(option.ToText());
    return texts;
  }

  IEntity& user = Entity("user");
};

TEST_F(BattleRoom, LastSettingsAreSavedAndLoaded) {
  // Nothing has been saved yet, so these are the defaults.
  EXPECT_EQ(BattleRoomSettings::LoadLast().ToText(),
            "FreeForAll on map 0, limits 0 and 0, extra 0, A False, Normal, B True, C True");
  // The map id is stored in 32 bits. 0x180000000 loses its highest bit and leaves 0x80000000,
  // which reads as -2147483648 when signed.
  BattleRoomSettings::SaveLast({Flags, 0x1'8000'0000, 6, 15, 3, true, RoomVariantKind::HighGravity, false, true}, 2);
  EXPECT_EQ(BattleRoomSettings::LoadLast().ToText(),
            "Flags on map -2147483648, limits 6 and 15, extra 3, A True, HighGravity, B False, C True");
  BattleRoomSettings::SaveLast({}, 9);
  EXPECT_EQ(BattleRoomSettings::LoadLast().Variant, RoomVariantKind::Normal);
}

TEST_F(BattleRoom, NewRoomOffersOnlyAllowedModesAndMaps) {
  IEntity& desert = AddMap("Desert", {FreeForAll, Teams});
  AddMap("Secret", {FreeForAll}, false);
  AddMap("Harbour", {Teams});
  // LastStanding is not offered to this user, so the form must drop the saved mode and fall back
  // to FreeForAll. The limit of 11 and the set flag are dropped as well and read back as 10 and
  // False.
  BattleRoomSettings::SaveLast({.Mode = LastStanding, .SecondaryLimit = 11, .FlagA = true}, 0);
  const auto form = Make(&BattleRoomFormView::Build);
  EXPECT_THAT(form->OfferedModes, ElementsAre(FreeForAll, Teams, Flags, Points));
  // Secret has the right mode but is not open, and Harbour lacks the mode.
  EXPECT_THAT(OptionsOf(form->MapDropdown), ElementsAre("Desert"));
  EXPECT_EQ(
      form->ReadSettings().ToText(),
      FormatText("FreeForAll on map {0}, limits 20 and 10, extra 0, A False, Normal, B False, C False", desert.Id()));
  EXPECT_EQ(Count("MapImageRequestEvent"), 1);
  // The picture's key comes only after the request was sent, and the form that is already open
  // must take it over.
  desert.AddComponentOf<IconKeyComponent>([](auto& icon) { icon.Key = "dunes"; });
  EXPECT_EQ(form->MapImage->Key, "dunes");

  form->PrimaryLimitDropdown->SetSelectedIndex(2);
  ClickOn(form->ModeDropdown);
  // Row 1 is Teams, the second of the offered modes; the map list is then filtered again and gains
  // Harbour.
  ClickOn(form->ModeDropdown->GetComponentInChildren<OptionListView>()->Rows()[1]);
  EXPECT_THAT(OptionsOf(form->MapDropdown), ElementsAre("Desert", "Harbour"));
  EXPECT_EQ(form->PrimaryLimitCaption->Content(), "Players per side");
  // In Teams the dropdown counts players per side. The settings hold both sides together, so the 3
  // shown here is saved as 6 below.
  EXPECT_EQ(form->PrimaryLimitDropdown->Label->Content(), "3");

  form->CreateButton->GetComponent<Button>()->OnClick.Invoke();
  // The request goes out with a delay: nothing after 0.2 seconds, one event after 0.4. The button
  // is then locked, which keeps a second press from sending another.
  Run(0.2f);
  EXPECT_EQ(Count("BattleRoomRequestEvent"), 0);
  Run(0.2f);
  EXPECT_EQ(Count("BattleRoomRequestEvent"), 1);
  EXPECT_FALSE(form->CreateButton->Interactable());
  EXPECT_EQ(BattleRoomSettings::LoadLast().PrimaryLimit, 6);
}

TEST_F(BattleRoom, OnlyTheLeaderOfAPartyCanOpenARoom) {
  // The user is a member of a party but not its leader. The tester marker opens all five modes and
  // the closed map, so neither of these can be what stops the room.
  user.AddComponentOf<PartyMemberMarker>();
  user.AddComponentOf<TesterPrivilegeMarker>();
  AddMap("Secret", {FreeForAll}, false);
  const auto form = Make(&BattleRoomFormView::Build);
  EXPECT_EQ(form->OfferedModes.size(), 5u);
  EXPECT_THAT(OptionsOf(form->MapDropdown), ElementsAre("Secret"));
  ClickOn("Room/Value/Create");
  EXPECT_TRUE(Shows("Message"));
  EXPECT_EQ(Count("BattleRoomRequestEvent"), 0);
}

TEST_F(BattleRoom, ModeWithoutAMapOpensNoRoom) {
  // FreeForAll, the first mode, has no map here, so there is nothing to send. The button must
  // remain usable for another try with a different mode.
  AddMap("Harbour", {Teams});
  const auto form = Make(&BattleRoomFormView::Build);
  ClickOn("Room/Value/Create");
  EXPECT_TRUE(Shows("Message") && form->CreateButton->Interactable());
  EXPECT_EQ(Count("BattleRoomRequestEvent"), 0);
}

TEST_F(BattleRoom, EditingKeepsUnchangedSettings) {
  AddMap("Desert", {Teams, LastStanding});
  const EntityId harbour = AddMap("Harbour", {Teams, LastStanding}).Id();
  IEntity& room = Entity("room");
  auto& settings = room.AddComponentOf<RoomSettingsComponent>().Settings;
  for (BattleModeKind mode : {Teams, LastStanding}) {
    // Harbour is the second map, so a form that fell back to the first option would read back
    // different settings. The reference writes straight into the room's component.
    settings = {mode, harbour, 8, 30, 0, mode == Teams, RoomVariantKind::LowGravity, true, false};
    if (mode == LastStanding) room.AddComponentOf<RoomOwnerMarker>();
    const auto form = Make(&BattleRoomFormView::Build);
    EXPECT_EQ(form->ReadSettings().ToText(), settings.ToText());
    ClickOn("Room/Value/Edit");
    EXPECT_EQ(Count("BattleRoomRequestEvent"), mode == Teams ? 0 : 1) << "only the owner can edit the room";
    // The old form must be gone at once; otherwise the click of the next round could land on it.
    Object::DestroyImmediate(form->GetGameObject());
  }
}

TEST_F(BattleRoom, OpenFormFollowsTheRoom) {
  AddMap("Desert", {Teams, Flags});
  IEntity& room = Entity("room");
  room.AddComponentOf<RoomSettingsComponent>().Settings = {.Mode = Teams, .SecondaryLimit = 10};
  const auto form = Make(&BattleRoomFormView::Build);
  // New rules arrive as a component that is removed and added again, and the open form has to
  // survive the gap between the two.
  room.RemoveComponentOf<RoomSettingsComponent>();
  room.AddComponentOf<RoomSettingsComponent>(
      [](auto& rules) { rules.Settings = {.Mode = Flags, .SecondaryLimit = 5}; });
  EXPECT_EQ(form->ReadSettings().Mode, Flags);
  EXPECT_FALSE(form->FormGroup->Interactable);
  room.AddComponentOf<RoomOwnerMarker>();
  EXPECT_TRUE(form->FormGroup->Interactable) << "the former owner has left";
}

TEST_F(BattleRoom, RoomCodeIsCopiedAfterThePayment) {
  IEntity& room = Entity("room");
  // A reference into the component, so the later assignment of 101 changes the price that the
  // panel reads.
  auto& price = room.AddComponentOf<RoomCodePriceComponent>().Price = 100;
  Make([](GameObject& object) {
    Ui::Place(object, {0.5f, 0.5f}, {}, {340, 300});
    return RoomCodePanel::Build(object);
  });
  EXPECT_FALSE(Shows("Join"));
  ClickOn("Own");
  EXPECT_EQ(Count("RoomOpenRequestEvent"), 1);
  price = 101;
  // 101 is more than the balance of 100: no second request is made, and the menu goes to the
  // store.
  ClickOn("Own");
  EXPECT_EQ(Count("ShortfallEvent"), 1);
  EXPECT_EQ(Menu->State(), ScreenState::Store);
  // The marker confirms that the room is open; only then is its id put on the clipboard.
  room.AddComponentOf<RoomOpenMarker>();
  EXPECT_EQ(*Clipboard::Text, std::to_string(room.Id()));
  EXPECT_TRUE(Shows("Own")) << "the player can read and copy the code again";
}

TEST_F(BattleRoom, OnlyNumbersAreSentAsRoomCodes) {
  const auto panel = Make(&RoomCodePanel::Build);
  ClickOn("Join");
  // The first text has a letter in it and the second is too large for 64 bits, so neither is sent.
  // Spaces around 42 are ignored, which leaves one event.
  for (const char* text : {"12x", "99999999999999999999", " 42 "}) {
    panel->Input->SetText(text);
    ClickOn("Enter");
  }
  EXPECT_EQ(Count("RoomCodeEnteredEvent"), 1);
  // The refusal shows a message and must leave the button ready for another code.
  Engine().ScheduleEventOfType<RoomRefusedEvent>(user);
  EXPECT_EQ(TextOf("Message"), "The battle has begun.");
  EXPECT_TRUE(panel->EnterButton->Interactable());
}

}  // namespace
