#pragma once

#include "services/boot/load_step.h"

namespace game {

/// Loads additional scenes, one after another.
class SceneListLoader : public LoadStep {
 public:
  std::vector<std::string> SceneNames;
  FIELDS(LoadStep, SceneNames)
  float Progress = 0;  // from 0 to 1

 protected:
  void Run() override { StartCoroutine(LoadAll()); }

 private:
  Routine LoadAll();
};

}  // namespace game
