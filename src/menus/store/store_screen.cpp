/*
 * Builds the store screen as a row of tab buttons above a stack of pages, and opens its tabs for
 * links and buttons. Page makes the tabs with all their pages on the first call and finds them
 * again later, so callers can fill pages in any order. A tab's number doubles as the child index
 * of its page below "Pages", so no other object may come before or between the pages there.
 */
#include "menus/store/store_screen.h"

#include "menus/navigation/link_kind.h"
#include "menus/navigation/store_tabs.h"
#include "menus/store/offers/store_flags.h"
#include "menus/store/payment/purchase_popup.h"
#include "services/boot/engine_access.h"
#include "ui/animation/clips.h"
#include "ui/buttons/button_look.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/screen_requests.h"
#include "ui/menu/screen_state.h"

namespace game {

namespace {

// The animator fades the page in while ShownFlag is set. Once the flag is cleared, its last state
// deactivates the page, so a closed page does not stay active.
Ref<GameObject> AddPage(GameObject& pages, StoreTab tab) {
  return Ui::Hidden(pages, ToText(tab), [](GameObject& page) {
    page.AddComponent<CanvasGroup>();
    Controller& clips = page.AddComponent<Animator>()->Controller;
    clips.State("Hidden");
    clips.State("Open", 0.2f).When(ShownFlag).Write(&CanvasGroup::Alpha, 0, 1);
    clips.State("Closing").Unless(ShownFlag).Deactivate();
    page.AddComponent<AnimatedPanel>();
  });
}

Ref<MenuTabsPanel> BuildTabs(GameObject& screen) {
  const Ref<GameObject> buttons = ButtonLook::AddTabRow(screen), pages = Ui::Child(screen, "Pages");
  pages->GetComponent<RectTransform>()->SetOffsetMax({0, -ButtonLook::TabHeight});
  const Ref<MenuTabsPanel> tabs = pages->AddComponent<MenuTabsPanel>();
  // Exchange has to stay the last tab and the numbers may have no gaps, or a tab gets no page.
  for (int tab = 0; tab <= static_cast<int>(StoreTab::Exchange); ++tab) {
    const std::string name = ToText(StoreTab(tab));
    ButtonLook::Tab(Ui::Action(*buttons, name, "store.tab" + name, tabs, &MenuTabsPanel::SetTab, tab),
                    {AddPage(*pages, StoreTab(tab))});
  }
  return tabs;
}

void BuildStore(MenuScene& scene) {
  StoreScreen::Page(scene, StoreTab::Featured);
  scene.Screen(ScreenState::Store).AddComponent<OpenStore>();
}
MENU_PART(600, BuildStore);

void AddPurchasePopup(MenuScene& scene) { PurchasePopup::Build(*scene.Popups); }
MENU_PART(650, AddPurchasePopup);  // in front of all windows that sell for money

void OpenContainers(const OpenLinkEvent& link, IEntity&) {
  EngineAccess::SendEventToBoundEntity<LinkTargetEvent>(link.Entity);
  if (link.Entity) link.Entity->AddComponentIfAbsent<LinkVisitedComponent>();
  const bool isVariant = link.Kind->Number == LinkKind::VariantContainer;
  StoreTabs::Open(isVariant ? StoreTab::VariantContainers : StoreTab::Containers);
}
const LinkRoute containers({LinkKind::VariantContainer, LinkKind::Container}, &OpenContainers);

}  // namespace

static constexpr float Margin = 56;  // room for the arrows that turn pages

FeaturedPage::FeaturedPage() : Cards(UiArea().Inset(Margin, 0)) {
  constexpr float giftHeight = 144;
  Cards.CutTop(0, Gap::Groups);
  Cards.CutBottom(0, Gap::Inside);
  Gifts = Cards.CutBottom(giftHeight, Gap::Inside);
}

MoneyPage::MoneyPage() : Offers(UiArea().Inset(Margin, 0)) {
  constexpr float toolHeight = 48, toolWidth = 288;
  // The strip is 48 high plus a gap above and below. The inset takes both gaps off again and
  // leaves 48 for the tools.
  UiArea tools = Offers.CutTop(toolHeight + 2 * Gap::Groups).Inset(0, Gap::Groups);
  Offers.CutBottom(0, Gap::Inside);
  // Copied before the buttons are cut off, so the signs keep the whole width of the row.
  Signs = tools;
  CatalogueButton = tools.CutRight(toolWidth, Gap::Inside);
  RegionButton = tools.CutRight(toolWidth);
}

GameObject& StoreScreen::Page(MenuScene& scene, StoreTab tab) {
  GameObject& screen = scene.Screen(ScreenState::Store);
  // Passing true also finds tabs on an inactive screen; otherwise a second set would be built
  // there.
  Ref<MenuTabsPanel> tabs = screen.GetComponentInChildren<MenuTabsPanel>(true);
  if (!tabs) tabs = BuildTabs(screen);
  return *tabs->GetTransform()->GetChild(static_cast<int>(tab))->GetGameObject();
}

void StoreTabButton::Awake() { GetComponent<Button>()->OnClick.AddListener(this, &StoreTabButton::Click); }

void StoreTabButton::Click() const {
  StoreTabs::Open(Tab);
  if (Target) Target->Select();
}

}  // namespace game
