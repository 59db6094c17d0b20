/*
 * Loads the configuration as a small state machine that Init starts and Update drives frame by
 * frame. Text from a mirror, the stored copy or the shipped copy goes through Parse, which leaves
 * AppConfig alone; a usable result is then handed to TakeOver, which fills the public fields and
 * tells the listeners. FailedToLoad picks the next source, and the progress is kept in the loading
 * record. Once something is parsed, Update has no more work, but the state stays at loading until
 * Release.
 */
#include "kit/core/app_config.h"

#include "kit/core/ab_testing.h"
#include "kit/core/file_wrapper.h"
#include "kit/core/kit_settings.h"
#include "kit/core/privacy_settings.h"
#include "kit/core/quill_pulse_listener.h"
#include "kit/core/system_utils.h"
#include "kit/core/time_utils.h"

namespace Quillon {
namespace {

constexpr double CONFIG_LOAD_TIMEOUT = 30, kRetryAfter = 30;  // seconds
constexpr const char* CONFIG_FILE_NAME_JSON = "app_config.json";
constexpr const char* CONFIG_FILE_NAME_XML = "app_config.xml";
constexpr const char* kProductionAppId = "1524";  // until a configuration says otherwise
constexpr const char* kShippedCopy = "app_config.android";

// Init puts all of this back to the defaults. loadTime counts up anew for each request and
// retryTimeout counts down, while startTime is set once, so a reported duration includes failed
// mirrors and the pauses between retries.
struct {
  std::vector<std::string> urls;
  std::size_t urlIndex = 0;
  std::shared_ptr<engine::HttpCall> request;
  double loadTime = 0, retryTimeout = 0, startTime = 0;
  bool parsed = false;
} loading;

// The position of the first matching prefix is the account number, so the order of
// account_prefixes has to follow the ACCOUNT_ constants. Empty prefixes are passed over because
// every text starts with an empty one.
int AccountOf(const std::string& bundleId) {
  const auto& prefixes = KitSettings::Get().account_prefixes;
  for (std::size_t i = 0; i < prefixes.size(); ++i)
    if (!prefixes[i].empty() && bundleId.starts_with(prefixes[i])) return static_cast<int>(i);
  return AppConfig::ACCOUNT_QUILLON;
}

// Reads production_app_id, so Init has to set that first. With both base addresses empty the list
// is empty, and the load goes straight to the copies.
std::vector<std::string> MirrorUrls(const std::string& bundleId) {
  std::vector<std::string> urls;
  for (const std::string& base : {KitSettings::Get().config_url_1, KitSettings::Get().config_url_2}) {
    if (base.empty()) continue;
    std::string url =
        base + engine::PercentEncode(bundleId) + "." + AppConfig::platform_name + ".json?lang=" + SystemUtils::GetSystemLanguageISOCode();
    // The value 0 leaves the parameter out; the built-in id gives &production_app_id=1524.
    if (AppConfig::production_app_id != "0") url += "&production_app_id=" + engine::PercentEncode(AppConfig::production_app_id);
    urls.push_back(std::move(url));
  }
  return urls;
}

void StartDownload() {
  loading.loadTime = 0;
  loading.request = nullptr;
  // With no address there is no request, which UpdateDownload takes for a failed download on the
  // next frame.
  if (loading.urlIndex < loading.urls.size()) {
    const std::string& url = loading.urls[loading.urlIndex];
    engine::Log::Message("Loading config: " + url);
    engine::HttpRequest request = engine::HttpRequest::Get(url);
    request.timeout = 0;  // the time limit runs on the kit's clock
    loading.request = engine::Http::Send(engine::Program(), std::move(request));
  }
  AppConfig::state = AppConfig::STATE_LOADING;
}

void ReportLoad(const std::string& source) {
  // From seconds to milliseconds: 1.25 seconds after Init is reported as 1250.
  const double milliseconds = (Utils::TimeUtils::real_time() - loading.startTime) * 1000;
  QuillPulseListener::TrackConfigLoaded(source, static_cast<int>(milliseconds));
}

// The server is not strict about types: "30" may stand for 30, and 30 for "30". Reads once to find such values, turns them round, and
// reads again; what fits in no way keeps its default and is told.
class RemoteReader : public engine::ReadContext {
 public:
  RemoteReader(engine::Json json, AppConfigData& data) : json_(std::move(json)) {
    // The first pass walks through a copy, because Problem changes json_ while that pass is still
    // running.
    const engine::Json given = json_;
    engine::ReadJson(given, data, *this);
    // Starts afresh, so that nothing half read in the first pass is left in the result.
    data = {};
    isLast_ = true;
    engine::ReadJson(json_, data, *this);
  }
  void Problem(const std::string& text) override {
    engine::Json* value = &json_;
    // Follows the path to the value in question: a part that starts with a bracket is a position
    // in a list, any other part is a key. From "[2]" the number 2 is taken.
    for (const std::string& part : where) value = part.starts_with('[') ? &(*value)[std::stoul(part.substr(1))] : &(*value)[part];
    if (value->is_null()) return;  // says nothing
    if (isLast_) engine::Log::Warning("AppConfig: " + text + ", not " + value->dump(), Where());
    else TurnRound(*value, text == "expected a text");
  }

 private:
  // Where a text is wanted, 30 becomes "30" and true becomes "true". Where something else is
  // wanted, "0.5" becomes 0.5 and "true" becomes the boolean. Lists, objects and other texts stay
  // as they are, for the second pass to report.
  static void TurnRound(engine::Json& value, bool intoText) {
    if (intoText && value.is_primitive()) return void(value = value.dump());
    if (intoText || !value.is_string()) return;
    const std::string text = value.get<std::string>();
    if (const auto number = engine::ParseNumber(text)) value = *number;
    else if (text == "true" || text == "false") value = text == "true";
  }
  engine::Json json_;
  bool isLast_ = false;
};

// Only reads; a text without the two blocks that everybody relies on is no configuration.
std::optional<AppConfigData> Parse(const std::string& text) {
  std::string problem = "no configuration";
  const engine::Json json = text.starts_with('{') ? engine::ParseJson(text, &problem) : engine::Json();
  // Each check guards the next: a key is looked up only in an object, and read only once it is
  // known to be there.
  const auto has = [&json](const char* block) { return json.is_object() && json.contains(block) && json[block].is_object(); };
  // TakeDownload and TakeOver use info and settings without asking whether they exist, so a text
  // that lacks either block has to stop here.
  if (!has("info") || !has("settings")) {
    engine::Log::Message("AppConfig: Failed to initialize AppConfig with error: " + problem);
    return std::nullopt;
  }
  AppConfigData data;
  RemoteReader(json, data);
  return data;
}

// Everything that waits for the configuration runs in here, up to those who wait for it to count as loaded.
void TakeOver(AppConfigData data, bool shipped) {
  // Set before anybody is told, because Release does nothing without it, and a handler of
  // OnConfigInitialized may already call Release.
  loading.parsed = true;
  loading.request = nullptr;
  AppConfig::using_embeded_config = shipped;
  // All four blocks are in place before the calls below, so code that runs from there can read the
  // whole configuration.
  AppConfig::info = std::move(data.info);
  AppConfig::ads = std::move(data.ads);
  AppConfig::settings = std::move(data.settings);
  AppConfig::ad_networks = std::move(data.ad_networks);
  AppConfig::production_app_id = AppConfig::info->production_app_id;
  ABTesting::AssignTest();
  if (shipped) AppConfig::info->country = "XX";  // nobody has told where the device is
  PrivacySettings::Init();
  engine::Log::Message("Config loaded: " + AppConfig::info->bundle_id);
  engine::Log::Message(engine::Format("App config rewarded_ads_enabled: {0}", AppConfig::settings->rewarded_ads_enabled));
  engine::Log::Message(engine::Format("App config interstitial_ads_enabled: {0}", AppConfig::settings->interstitial_ads_enabled));
  AppConfig::OnConfigInitialized();
}

// FailedToLoad reads the JSON file back in a later run. The XML file holds just the production app
// id, and this loader does not read it.
void WriteConfigToFile(const std::string& text, const std::string& productionAppId) {
  const auto& folder = engine::Files::Persistent();
  FileWrapper::WriteFileAsync(engine::Program(), folder / CONFIG_FILE_NAME_JSON, text);
  FileWrapper::WriteFileAsync(engine::Program(), folder / CONFIG_FILE_NAME_XML,
                              "<?xml version=\"1.0\" encoding=\"utf-8\"?><data><settings><production_app_id>" + productionAppId +
                                  "</production_app_id></settings></data>");
}

bool TakeDownload(const std::string& text) {
  auto data = Parse(text);
  if (!data) return false;
  WriteConfigToFile(text, data->info->production_app_id);  // a damaged download must not replace the copy we fall back on
  const std::string url = loading.urls[loading.urlIndex];
  engine::Log::Message("Config loaded from: " + url);
  ReportLoad(url);
  // The text may belong to the request, which TakeOver lets go, so it must not be used after this
  // call.
  TakeOver(std::move(*data), false);
  return true;
}

// A file that cannot be read and one that Parse refuses both give false with AppConfig unchanged,
// so the caller can simply try the next source.
bool TakeCopy(const std::filesystem::path& file, const std::string& source, bool shipped) {
  const auto text = engine::Files::Read(file);
  auto data = text ? Parse(*text) : std::nullopt;
  if (!data) return false;
  engine::Log::Message("Config loaded from: " + source);
  ReportLoad(source);
  TakeOver(std::move(*data), shipped);
  return true;
}

void FailedToLoad() {
  // After a timeout the request is still running, and a late answer is no longer wanted.
  if (loading.request) loading.request->Cancel();
  if (!loading.urls.empty()) engine::Log::Message("Config failed to load");
  // With two mirrors the index goes from 0 to 1 and starts the second download; the next failure
  // makes it 2, and the copies get their turn.
  if (++loading.urlIndex < loading.urls.size()) return StartDownload();
  if (TakeCopy(engine::Files::Persistent() / CONFIG_FILE_NAME_JSON, "cached", false)) return;
  if (TakeCopy(engine::Files::Shipped() / kShippedCopy, "embedded", true)) return;
  // Without this the index would stay past the end, and the retry would ask no mirror.
  loading.urlIndex = 0;
  loading.retryTimeout = kRetryAfter;
  loading.request = nullptr;
  AppConfig::state = AppConfig::STATE_FAILED;
}

void UpdateDownload(double passed) {
  loading.loadTime += passed;
  const bool isDone = !loading.request || loading.request->IsDone();
  // The limit holds for one mirror, not for the whole load. An answer that is there in the frame
  // in which the time runs out still counts.
  if (!isDone && loading.loadTime < CONFIG_LOAD_TIMEOUT) return;
  const bool hasAnswer = isDone && loading.request && loading.request->Answer().IsSuccess();
  // A successful answer whose body is no configuration is treated like a failed download. The
  // first test also keeps a missing request from being read.
  if (!hasAnswer || !TakeDownload(loading.request->Answer().body)) FailedToLoad();
}

}  // namespace

void AppConfig::Init() {
  info.reset(), settings.reset(), ads.clear(), ad_networks.clear();
  production_app_id = kProductionAppId;
  using_embeded_config = false;
  const std::string bundleId = SystemUtils::GetBundleID();
  account = AccountOf(bundleId);
  // The dot belongs to the postfix: org.example.quiz.free gives ".free". Without a dot the earlier
  // value stays.
  if (const auto dot = bundleId.rfind('.'); dot != bundleId.npos) {
    bundle_id_postfix = bundleId.substr(dot);
    engine::Log::Message("Bundle ID postfix: " + bundle_id_postfix);
  }
  loading = {};
  loading.urls = MirrorUrls(bundleId);
  loading.startTime = Utils::TimeUtils::real_time();
  StartDownload();
}

void AppConfig::Update() {
  const double passed = Utils::TimeUtils::capped_unscaled_delta_time();
  if (loading.parsed) return;
  if (state == STATE_LOADING) UpdateDownload(passed);
  else if (state == STATE_FAILED && (loading.retryTimeout -= passed) <= 0) StartDownload();
}

void AppConfig::Release() {
  // Calls that come before a configuration is parsed, or after the first release, change nothing.
  if (loading.parsed && state == STATE_LOADING) state = STATE_LOADED;
}

}  // namespace Quillon
