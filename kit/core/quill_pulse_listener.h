/*
 * Separates the reporting of events from their handling, by an abstract interface and a static
 * front with the same operations. Callers use the front; whoever handles the events implements the
 * interface and is handed to SetListener. An operation added to the front needs its counterpart in
 * the interface, since the front forwards through pointers to the interface's methods.
 */
#pragma once
// QuillPulseListener: how kit code reports events without knowing the analytics package. The package installs its
// listener at program start; until then, and without it, every call does nothing.

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "kit/core/install_tracker_data.h"

namespace Quillon {

// The operations are pure virtual, so a new one stops every implementation from being instantiated
// until it supplies it. Default arguments exist only in the front; here each value is passed
// explicitly.
class IQuillPulseBaseListener {
 public:
  using OnSent = std::function<void(int result)>;
  virtual ~IQuillPulseBaseListener() = default;
  virtual void TrackConfigLoaded(const std::string& source, int load_time_ms) = 0;
  virtual void TrackFPS(int seconds, int total_fps, int last_minute_fps) = 0;
  virtual void TrackLocationFPS(const std::string& source, int fps) = 0;
  virtual void TrackException(const std::string& exception, const std::string& scene) = 0;
  virtual void TrackANR() = 0;
  // An absent value is not the same as 0. on_sent may be an empty function, which throws when
  // called, so an implementation has to test it first.
  virtual void TrackCustomEvent(const std::string& event_name, const std::string& category, const std::string& action,
                                const std::string& label, std::optional<double> value, OnSent on_sent) = 0;
  virtual void TrackPageView(const std::string& label, std::optional<int> time_spent) = 0;
  // An absent fail_reason is distinct from an empty text.
  virtual void TrackAdLoaded(int load_time_ms, bool success, const std::optional<std::string>& fail_reason, int attempt,
                             const std::string& ad_network, const std::string& ad_format) = 0;
  virtual void TrackQuillclubConfigLoaded(const std::string& url, int time_ms) = 0;
  virtual void TrackInstall(const InstallTrackerData& data) = 0;
  virtual void TrackAdFinished(const std::string& network, const std::optional<std::string>& source, const std::string& format,
                               const std::string& location) = 0;
  virtual void TrackAdClick(const std::string& network, const std::optional<std::string>& source, const std::string& format,
                            const std::string& location) = 0;
};

class QuillPulseListener {
 public:
  // Shares ownership of the listener and replaces the one before it; an empty pointer turns
  // reporting off again.
  static void SetListener(std::shared_ptr<IQuillPulseBaseListener> listener);

  static void TrackConfigLoaded(const std::string& source, int load_time_ms);
  static void TrackFPS(int seconds, int total_fps, int last_minute_fps);
  static void TrackLocationFPS(const std::string& source, int fps);
  static void TrackException(const std::string& exception, const std::string& scene);
  static void TrackANR();
  // on_sent is not called while no listener is installed, so nothing may depend on its coming.
  static void TrackCustomEvent(const std::string& event_name, const std::string& category, const std::string& action,
                               const std::string& label, std::optional<double> value = {}, IQuillPulseBaseListener::OnSent on_sent = {});
  static void TrackPageView(const std::string& label, std::optional<int> time_spent = {});
  static void TrackAdLoaded(int load_time_ms, bool success, const std::optional<std::string>& fail_reason, int attempt,
                            const std::string& ad_network, const std::string& ad_format);
  static void TrackQuillclubConfigLoaded(const std::string& url, int time_ms);
  static void TrackInstall(const InstallTrackerData& data);
  static void TrackAdFinished(const std::string& network, const std::optional<std::string>& source, const std::string& format,
                              const std::string& location);
  static void TrackAdClick(const std::string& network, const std::optional<std::string>& source, const std::string& format,
                           const std::string& location);
};

}  // namespace Quillon
