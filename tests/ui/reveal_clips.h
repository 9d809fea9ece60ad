/*
 * Provides a fixture that adds named images with a rectangular reveal clip, each with the same 200
 * by 50 size delta, so tests can rely on fixed dimensions.
 */
#pragma once

#include "support/menu_world.h"
#include "ui/layout/reveal_clip.h"

using namespace game;

struct RevealClips : testing::Test {
  Ref<RectRevealClip> Clip(const std::string& name) {
    return world
        .Add(name,
             [](GameObject& object) {
               object.AddComponent<Image>();
               object.AddComponent<RectRevealClip>();
               object.GetComponent<RectTransform>()->SetSizeDelta({200, 50});
             })
        ->GetComponent<RectRevealClip>();
  }
  test::MenuWorld world;
};
