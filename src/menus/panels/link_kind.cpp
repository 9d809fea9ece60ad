/*
 * Holds the fixed table of link kinds and finds an entry by its number. The search compares Number
 * instead of using the position, because the two differ: "paint" stands at index 1 but has number
 * 2. References stay valid, since the table is static.
 */
#include "menus/panels/link_kind.h"

namespace game {

const std::array<LinkKind, 9>& LinkKind::All() {
  static constexpr std::array<LinkKind, 9> kinds{{{"weapon", false, 0},
                                                  {"paint", false, 2},
                                                  {"hull", false, 1},
                                                  {"ammunition", true, 3},
                                                  {"skin", true, 4},
                                                  {"spray", false, 5},
                                                  {"variant", false, 6},
                                                  {"container", false, 7},
                                                  {"module", true, 8}}};
  return kinds;
}

const LinkKind& LinkKind::Of(int number) {
  for (const LinkKind& kind : All()) {
    if (kind.Number == number) return kind;
  }
  // The table covers 0 to 8, so a number such as -1 or 9 ends here.
  ThrowIndexError(number, All().size());
}

}  // namespace game
