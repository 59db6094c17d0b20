#pragma once
// QuillAdsLibrary: stands in for the library of the maker's own ads. Players get the answer that there is none, so that nobody is rewarded
// for an ad that nobody saw. Tests let it load and show: while its ad is open the game rests as in the background, as it does on a phone.

#include <string>
#include <vector>

namespace Quillon::Ads {

struct QuillAdsLibrary {
  static inline bool hasAds = false;  // for tests
  static bool IsOpen() { return !open.empty(); }
  static void CloseAd(bool completed);
  static void Forget();

 private:
  friend struct QuillAdsAnswers;
  static inline std::string open;  // the kind of ad that is on the screen
  static inline std::string campaign;
  static inline std::vector<std::string> filters;
};

}  // namespace Quillon::Ads
