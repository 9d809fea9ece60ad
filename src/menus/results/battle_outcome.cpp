/*
 * Builds the header of the result pages: a score row with a title and a line of signs and text for
 * the kind of battle. The texts are made here but handed to `ItemDetailsScreen`, while
 * `BattleOutcome` keeps the objects around the two scores. The details object must therefore exist
 * before `Build` runs.
 */
#include "menus/results/battle_outcome.h"

#include "content/pictures/sprite_by_key_image.h"
#include "menus/results/battle_earnings.h"
#include "menus/results/team_scores.h"
#include "platform/ui/text.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/looks/ui_surface.h"

namespace game {
namespace {

Ref<GameObject> AddSign(GameObject& line, std::string_view name, std::string_view icon) {
  const Ref<SpriteByKeyImage> sign = WidgetTree::Sign(line, name, icon, UiSurface::QuietText);
  BoxLayout::KeepSize(*sign->GetGameObject(), {24, 24});
  return sign->GetGameObject();
}

void AddWords(GameObject& row, ItemDetailsScreen& details) {
  GameObject& words = *Ui::Column(row, "Words");
  const auto lines = BoxLayout::Stack(words, 0);
  // Title and line keep their own widths, so that both can be centred.
  lines->SetChildForceExpandWidth(false);
  lines->SetChildAlignment(TextAnchor::UpperCenter);
  details.HeaderText = Ui::Title(words, "Header");
  Ui::Row(words, "Battle", [&](GameObject& line) {
    BoxLayout::Line(line);
    const auto kind = line.AddComponent<DetailsKindLabel>();
    kind->WithoutSides = AddSign(line, "Alone", "friend");
    kind->WithSides = AddSign(line, "Sides", "players");
    kind->Label = Ui::HiddenLabel(line, "Text");  // hidden, because the text next to it says more
    details.HeaderSubText = Ui::Label(line, "Kind");
    details.HeaderSubText->SetColor(UiSurface::QuietText);
  });
}

}  // namespace

Ref<BattleOutcome> BattleOutcome::Build(GameObject& object, const Ref<ItemDetailsScreen>& details) {
  auto outcome = object.AddComponent<BattleOutcome>();
  outcome->Details = details;
  const auto scores = ScoreRowView::Build(object, [&](GameObject& row) { AddWords(row, *details); });
  // Collects the parents of the texts, so that hiding an entry also hides what surrounds its
  // score.
  for (const auto& text : {scores->FirstText, scores->SecondText})
    outcome->Scores.push_back(text->GetTransform()->Parent()->GetGameObject());
  BoxLayout::KeepHeight(object, Height);
  return outcome;
}

}  // namespace game
