#pragma once
// KitTest: a kit with a data folder of its own, that can be launched again and again as a new process would launch it.

#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/base/clock.h"
#include "engine/base/stage_list.h"
#include "engine/engine.h"
#include "kit/core/ab_testing.h"
#include "kit/core/ad_quality.h"
#include "kit/core/app_config.h"
#include "kit/core/kit_settings.h"
#include "kit/core/privacy_settings.h"
#include "kit/core/saved_data.h"

class KitTest : public testing::Test, public engine::Tracked {
 protected:
  KitTest() {
    engine::Log::SetQuiet(true);
    std::filesystem::remove_all(folder);
    UseFolder("data");
    Quillon::KitSettings::Set({.bundle_id = "com.quillon.test.free"});
  }
  ~KitTest() override {
    engine::StageList::Run(engine::Moment::Stop);
    engine::Tasks::FinishAll();
    engine::Tasks::DrainMainThread();
    std::filesystem::remove_all(folder);
    engine::Log::SetQuiet(false);
  }

  void UseFolder(const std::string& name) { engine::Files::SetFolders(folder / name, folder / "shipped"); }

  // The end of one process and the start of the next.
  void Launch() {
    using namespace Quillon;
    engine::StageList::Run(engine::Moment::Stop);
    engine::Tasks::FinishAll();
    engine::Clock::Reset();
    SavedData::Init();
    AppConfig::Init();
    ABTesting::Init();
  }

  void Frame(double seconds = 0.1) {
    engine::Clock::NextFrame(seconds);
    engine::Tasks::DrainMainThread();
    Quillon::SavedData::Update();
    Quillon::AppConfig::Update();
    Quillon::ISAdsQualitySdkWrapper::Update();
  }

  std::filesystem::path folder = std::filesystem::temp_directory_path() / ("pets-kit-" + std::to_string(getpid()));
};
