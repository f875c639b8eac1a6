/*
 * Carries one HTTP request through libcurl's multi interface without blocking, and wraps the
 * library's percent-encoding. The constructor sets the request up; each Poll empties Data, lets
 * the library work and then reports status and length. The callbacks write only to this object,
 * and a full Data pauses the transfer until the next Poll. The caller therefore has to take Data
 * between polls.
 */
#include <curl/curl.h>

#include <utility>

#include "core/errors.h"
#include "core/text/text_utils.h"
#include "engine/web/transfer.h"

namespace QuarnCore::Engine {
namespace {

template <auto Free>
struct CurlFree {
  template <class T>
  void operator()(T* made) const {
    Free(made);
  }
};
using CurlText = std::unique_ptr<char, CurlFree<curl_free>>;

// Its callbacks only take note, so that no code of the client runs below the library's frames.
class HttpTransfer final : public Transfer {
 public:
  HttpTransfer(const std::string& url, const Text& body, const Pairs& headers) {
    // A local static runs the global setup once, even when several threads get here together.
    [[maybe_unused]] static const CURLcode prepared = curl_global_init(CURL_GLOBAL_DEFAULT);
    easy_.reset(curl_easy_init());
    multi_.reset(curl_multi_init());
    if (!easy_ || !multi_) throw IOError("Cannot begin a transfer");

    Set(CURLOPT_URL, url.c_str());
    Set(CURLOPT_PROTOCOLS_STR, "http,https");
    Set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    Set(CURLOPT_FOLLOWLOCATION, 1L);
    Set(CURLOPT_MAXREDIRS, 32L);
    Set(CURLOPT_SSL_VERIFYPEER, 1L);
    Set(CURLOPT_SSL_VERIFYHOST, 2L);
    // Keeps the library from using signals, which don't go well with several threads.
    Set(CURLOPT_NOSIGNAL, 1L);
    Set(CURLOPT_BUFFERSIZE, 256L * 1024);
    // Keeps a proxy's answer to CONNECT away from the callbacks.
    Set(CURLOPT_SUPPRESS_CONNECT_HEADERS, 1L);
    Set(CURLOPT_HEADERFUNCTION, &Noted<&HttpTransfer::TakeHeader>);
    // The library holds on to this pointer, so the object must stay at its address as long as the
    // handle is in use.
    Set(CURLOPT_HEADERDATA, this);
    Set(CURLOPT_WRITEFUNCTION, &TakeDataOrPause);
    Set(CURLOPT_WRITEDATA, this);
    if (body) {
      // The size has to come before the body: COPYPOSTFIELDS copies that many bytes, and without a
      // size it would stop at the first zero byte.
      Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(body->size()));
      Set(CURLOPT_COPYPOSTFIELDS, body->data());
      AddHeader("Expect:");  // sends the body without asking first
    }
    // libcurl takes "Name:" as an order to leave that header out; "Name;" is its form for sending
    // one with an empty value.
    for (const auto& [name, value] : headers) AddHeader(value.empty() ? name + ";" : name + ": " + value);
    Set(CURLOPT_HTTPHEADER, headers_.get());
    if (curl_multi_add_handle(multi_.get(), easy_.get()) != CURLM_OK) throw IOError("Cannot begin a transfer");
  }
  // The easy handle has to leave the multi handle before either is cleaned up.
  ~HttpTransfer() override { curl_multi_remove_handle(multi_.get(), easy_.get()); }

  void Poll() override {
    Data.clear();
    // Data must be empty and paused_ reset by now, because unpausing may deliver the held piece at
    // once, from within this call, and may pause again.
    if (std::exchange(paused_, false)) curl_easy_pause(easy_.get(), CURLPAUSE_CONT);
    int count = 0;
    if (const CURLMcode code = curl_multi_perform(multi_.get(), &count)) throw IOError(curl_multi_strerror(code));
    // multi_ has only this one transfer, so a message means that it has ended.
    if (const CURLMsg* end = curl_multi_info_read(multi_.get(), &count)) {
      Ended = true;
      if (end->data.result != CURLE_OK) Error = curl_easy_strerror(end->data.result);
    }
    if (!Ended && Data.empty()) return;  // what has come so far may be a redirect's
    long status = 0;
    curl_off_t length = -1;
    curl_easy_getinfo(easy_.get(), CURLINFO_RESPONSE_CODE, &status);
    curl_easy_getinfo(easy_.get(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
    Status = static_cast<int32_t>(status);
    Length = length;
  }

 private:
  template <class T>
  void Set(CURLoption option, T value) {
    if (const CURLcode code = curl_easy_setopt(easy_.get(), option, value)) throw IOError(curl_easy_strerror(code));
  }
  // The list is released first because append gives back the head of the same list; a reset over a
  // pointer still held would free it.
  void AddHeader(const std::string& line) { headers_.reset(curl_slist_append(headers_.release(), line.c_str())); }

  // An exception must not pass through the library's C frames. A count other than the one given
  // makes libcurl fail the transfer. The unnamed size is always 1 there.
  template <void (HttpTransfer::*Take)(std::string_view)>
  static size_t Noted(char* bytes, size_t, size_t count, void* self) {
    try {
      (static_cast<HttpTransfer*>(self)->*Take)({bytes, count});
      return count;
    } catch (const std::exception&) {
      return 0;  // fails the transfer
    }
  }
  // On a fast line the library would read on for many megabytes in one call.
  static size_t TakeDataOrPause(char* bytes, size_t size, size_t count, void* self) {
    constexpr size_t kLargestPiece = 1 << 20;
    HttpTransfer& transfer = *static_cast<HttpTransfer*>(self);
    // Checked before the piece is added, so Data may pass 1 MiB by one piece. A refused piece
    // isn't lost: the library keeps it and delivers it again after the pause.
    transfer.paused_ = transfer.Data.size() >= kLargestPiece;
    return transfer.paused_ ? CURL_WRITEFUNC_PAUSE : Noted<&HttpTransfer::TakeData>(bytes, size, count, self);
  }
  void TakeData(std::string_view data) { Data += data; }
  void TakeHeader(std::string_view line) {
    constexpr size_t kMostHeaders = 1000;
    // Each answer begins with a status line, so the headers of earlier redirects go and those of
    // the last answer stay.
    if (line.starts_with("HTTP/")) return Headers.clear();
    const size_t colon = line.find(':');
    if (colon == std::string_view::npos) return;
    // Header 1001 raises, which Noted turns into a failed transfer.
    if (Headers.size() == kMostHeaders) throw FormatError("Too many headers");
    Headers.emplace_back(line.substr(0, colon), CUtils::Trim(line.substr(colon + 1)));
  }

  bool paused_ = false;
  // Declared before the handles so that it is destroyed after them: libcurl doesn't copy the list,
  // and the easy handle points to it.
  std::unique_ptr<curl_slist, CurlFree<curl_slist_free_all>> headers_;
  std::unique_ptr<CURLM, CurlFree<curl_multi_cleanup>> multi_;
  std::unique_ptr<CURL, CurlFree<curl_easy_cleanup>> easy_;
};

}  // namespace

std::unique_ptr<Transfer> StartHttpTransfer(const std::string& url, const Text& body, const Transfer::Pairs& headers) {
  return std::make_unique<HttpTransfer>(url, body, headers);
}

std::string EscapeForUrl(const std::string& text) {
  // "a b&c" becomes "a%20b%26c". The result is copied into the string before CurlText frees it.
  const CurlText escaped(curl_easy_escape(nullptr, text.c_str(), static_cast<int>(text.size())));
  return &Required(escaped.get());
}

// Ends before an escaped zero, as a path does.
std::string UnescapeUrl(const std::string& text) {
  // Decodes only the percent forms; a "+" stays a "+".
  const CurlText plain(curl_easy_unescape(nullptr, text.c_str(), static_cast<int>(text.size()), nullptr));
  return &Required(plain.get());
}

}  // namespace QuarnCore::Engine
