#pragma once

namespace game {

struct ClientSettingsStep {
  static bool& SkipDownload();  // the settings of this program are there already: a later scene needs no new ones
};

}  // namespace game
