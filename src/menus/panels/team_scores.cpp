/*
 * Fills a score row with two formatted numbers and activates either its won objects or its lost
 * ones.
 */
#include "menus/panels/team_scores.h"

#include "platform/ui/text.h"

namespace game {

void ScoreRowView::Set(int first, int second, bool won) {
  FirstText->SetContent(FormatNumber(first));
  SecondText->SetContent(FormatNumber(second));
  for (auto& each : {WonA, WonB}) each->SetActive(won);
  for (auto& each : {LostA, LostB}) each->SetActive(!won);
}

}  // namespace game
