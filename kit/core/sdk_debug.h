#pragma once
// SDKDebug: the kit's small log per service, and the switch that puts a service into test mode. Both work without a
// developer console; one that opens later reads what has gathered here.

#include <deque>
#include <string>
#include <vector>

#include "engine/base/enum.h"
#include "engine/base/signal.h"
#include "engine/base/time.h"

namespace Quillon::Utils::Debug {

class SDKDebug {
 public:
  NAMED_ENUM_IN_CLASS(ServiceName, QuillAds = 0, Chartboost = 1, SuperAwesome = 2, Kidoz = 3, IronSourceMediation = 4, AdMobMediation = 5,
                      StatsTracker = 6, HuaweiAds = 7, Subscription = 8, QuillTools = 9, HuaweiIAP = 10, VelmorMediation = 11,
                      IronSourceAnalytics = 12, DeepLinking = 13, GraviteMediation = 14, VelmorAnalytics = 15, Mintegral = 16,
                      OdeeoPlayOn = 17, Playwire = 18, QuillPulse = 19, Adverty = 20)
  struct Line {
    ServiceName service;
    std::string message;
    double time;  // of the wall clock
  };

  static void InitDebugService(ServiceName service);
  static bool IsServiceInTestMode(ServiceName service);
  static void SetServiceInTestMode(ServiceName service, bool on);
  static void Log(ServiceName service, const std::string& message);

  // For the console. Lines are newest first; the oldest make room once there are very many.
  static const std::vector<ServiceName>& Services();
  static const std::deque<Line>& Lines();
  static int LineCount();  // since the program started
  static inline constinit engine::Signal<ServiceName> onServiceAdded;
};

}  // namespace Quillon::Utils::Debug
