#include "services/logging/log_upload.h"

#include "platform/machine/web.h"
#include "services/web/web_download.h"

namespace game {

REGISTER(LogUploadAppender);

/// Unfinished uploads. They outlive their appender: the launcher's appender is destroyed when the game starts.
static PerRun<std::vector<std::shared_ptr<WebDownload>>> pending;

void LogUploadAppender::CollectFinished() {
  // `Poll` writes to the log, so another appender can add uploads to `pending` meanwhile.
  std::vector<std::shared_ptr<WebDownload>> uploads = std::exchange(*pending, {});
  std::erase_if(uploads, [](const std::shared_ptr<WebDownload>& upload) {
    if (!WebDownload::Live().Contains(upload.get())) return true;  // disposed by WebDownload::DisposeAll
    if (!upload->Poll()) return false;
    if (std::string error = upload->Error(); !error.empty()) {
      platform::Debug::LogWarning("A log record did not reach the server: " + error);
    }
    return true;
  });
  pending->insert(pending->end(), uploads.begin(), uploads.end());
}

void LogUploadAppender::Append(const LogRecord& record) {
  CollectFinished();
  if (eventCount < MaxEvents + 1LL) ++eventCount;
  if (record.Level >= LogLevel::Error) ++errorCount;
  if (eventCount > MaxEvents || errorCount > MaxErrors) return;
  auto upload = std::make_shared<WebDownload>(WebRequest::Post(Url, Render(record)));
  upload->RetriesLeft = 0;
  upload->StallTimeout = static_cast<float>(Timeout);
  pending->push_back(std::move(upload));
}

}  // namespace game
