/*
 * Signs a JSON text, posts it through an `HttpRequest` made for that one post, and strips byte
 * order marks from text.
 */
#include "client/account/signed_post.h"

#include <cmath>

#include "client/account/login_mgr.h"
#include "client/scripting/util.h"
#include "client/startup/tabrine_main.h"
#include "client/time/time_manager.h"
#include "core/numbers/numbers.h"
#include "core/text/encoding.h"
#include "core/text/text_arg.h"

namespace QuarnCore::Client {

void PostSigned(const std::string& url, const std::string& json, SignedBody body, int32_t msgId,
                HttpRequest::Response response) {
  const int64_t timestamp = TruncateToLong(std::nearbyint(TimeManager::GetNowTime()));
  // The hash covers the plain JSON, even when the body goes out as Base64. It must use the same
  // rounded timestamp as the address below, or the two would not match.
  const std::string sign = Util::md5(json + LoginMgr::secretKey() + std::to_string(timestamp));
  HttpRequest& http = *TabrineMain::Instance()->Owner()->Add<HttpRequest>();
  const auto answered = [&http, response = std::move(response)](const HttpRequest::ResponseData& data) {
    http.Destroy();  // at the end of the frame, whatever becomes of the callback
    response(data);
  };
  http.RequestPost(FormatText("{0}?sign={1}&timestamp={2}", url, sign, timestamp),
                   body == SignedBody::Base64 ? CUtils::ToBase64(json) : json, msgId, answered, true);
}

std::string WithoutByteOrderMarks(std::string_view text) {
  // The loop takes off repeated marks, too: two marks before "{}" leave "{}". Marks further inside
  // stay.
  constexpr std::string_view kMark = CUtils::UTF8_BOM.Preamble();
  while (text.starts_with(kMark)) text.remove_prefix(kMark.size());
  return std::string(text);
}

}  // namespace QuarnCore::Client
