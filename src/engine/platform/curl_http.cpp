/*
 * Runs HTTP requests side by side on one curl multi handle, a little at each step and without
 * blocking. A request becomes a Transfer that is shared between the scope it was asked from and
 * the list of running ones, while curl writes into its body or its file. When curl reports an end,
 * the result is turned into an answer, the curl handles are given back, and only then do the
 * callbacks run. A download grows in a ".part" file beside its target and takes the target's name
 * only after a whole answer with status 200.
 */
#include "engine/platform/curl_http.h"

#include "engine/scope.h"
#include "engine/task.h"

#include <curl/curl.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <system_error>
#include <utility>

namespace ravoz {

namespace {

// That is 4,194,304 bytes. An answer of just this size still passes; one byte more breaks it off.
constexpr std::size_t kLongestBody = 4 << 20;  // of any answer, in memory or on the disk

// Curl takes any return value other than count as a write error and ends the transfer, so too long
// an answer arrives as failed, with what came before still in the body.
std::size_t appendBody(char* data, std::size_t, std::size_t count, void* target) {
    auto& body = *static_cast<std::string*>(target);
    if (body.size() + count > kLongestBody) return 0;
    body.append(data, count);
    return count;
}

std::size_t writeFile(char* data, std::size_t, std::size_t count, void* target) {
    auto* const file = static_cast<std::FILE*>(target);
    // The file was opened empty, so its position is the number of bytes written so far; a negative
    // one means that it cannot be told.
    const long written = std::ftell(file);
    if (written < 0 || static_cast<std::size_t>(written) + count > kLongestBody) return 0;
    return std::fwrite(data, 1, count, file);
}

}  // namespace

// The destructor leaves `easy` alone: the handle is still tied to the multi handle, so CurlHttp
// has to take it out and free it.
struct CurlHttp::Transfer : Task {
    CURL* easy = nullptr;
    HttpAnswer answer;
    std::function<void(const HttpAnswer&)> done;
    std::filesystem::path target, partial;
    std::FILE* file = nullptr;

    ~Transfer() override { dropPartial(); }

    // Closes first, then removes. After a successful rename nothing is left under this name, which
    // is why the error is ignored.
    void dropPartial() {
        closeFile();
        std::error_code error;
        if (!partial.empty()) std::filesystem::remove(partial, error);
    }

    // Closing writes out what is still buffered, so a full disk may show only here. A second call
    // finds no file and answers true.
    bool closeFile() {
        std::FILE* open = std::exchange(file, nullptr);
        return !open || std::fclose(open) == 0;
    }
};

CurlHttp::CurlHttp() {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    multi_ = curl_multi_init();
}

CurlHttp::~CurlHttp() {
    for (const auto& transfer : transfers_) {
        curl_multi_remove_handle(multi_, transfer->easy);
        curl_easy_cleanup(transfer->easy);
    }
    curl_multi_cleanup(multi_);
    curl_global_cleanup();
}

Handle CurlHttp::get(Scope& scope, std::string url, std::function<void(const HttpAnswer&)> done,
                     Millis timeout) {
    auto transfer = std::make_shared<Transfer>();
    transfer->done = std::move(done);
    return start(scope, std::move(transfer), url, timeout);
}

Handle CurlHttp::download(Scope& scope, std::string url, std::filesystem::path target,
                          std::function<void(const HttpAnswer&)> done, Millis timeout) {
    auto transfer = std::make_shared<Transfer>();
    transfer->done = std::move(done);
    transfer->target = std::move(target);
    transfer->partial = transfer->target;
    // "picture.png" grows as "picture.png.part" in the same folder, so the later rename stays
    // within one file system.
    transfer->partial += ".part";
    std::error_code error;
    std::filesystem::create_directories(transfer->target.parent_path(), error);
    transfer->file = std::fopen(transfer->partial.c_str(), "wb");
    return start(scope, std::move(transfer), url, timeout);
}

Handle CurlHttp::start(Scope& scope, std::shared_ptr<Transfer> transfer, const std::string& url,
                       Millis timeout) {
    // Curl copies the URL but keeps the bare pointers to the body or file, so the Transfer must
    // stay where it is until its handle is removed.
    CURL* easy = transfer->easy = curl_easy_init();
    curl_easy_setopt(easy, CURLOPT_URL, url.c_str());
    curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(easy, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(easy, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(easy, CURLOPT_MAXREDIRS, 5L);
    curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
    // This limits the whole transfer, not only the connecting.
    curl_easy_setopt(easy, CURLOPT_TIMEOUT_MS, static_cast<long>(timeout.count()));
    if (transfer->target.empty()) {
        curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, appendBody);
        curl_easy_setopt(easy, CURLOPT_WRITEDATA, &transfer->answer.body);
    } else if (transfer->file) {
        curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, writeFile);
        curl_easy_setopt(easy, CURLOPT_WRITEDATA, transfer->file);
    } else {
        // The answer of a file that cannot be written comes like any other.
        curl_easy_setopt(easy, CURLOPT_URL, "");
    }
    curl_multi_add_handle(multi_, easy);
    transfers_.push_back(transfer);
    return scope.keep(transfer);
}

// Any status counts as an answer: a 404 that came whole has `failed` false, even for a download
// that leaves no file. Without a response the status stays 0.
void CurlHttp::finish(Transfer& transfer, bool whole) {
    long status = 0;
    curl_easy_getinfo(transfer.easy, CURLINFO_RESPONSE_CODE, &status);
    transfer.answer.status = static_cast<int>(status);
    transfer.answer.failed = !whole;
    if (transfer.target.empty()) return;
    const bool written = transfer.closeFile();
    if (!whole || status != 200) return transfer.dropPartial();
    std::error_code error;
    if (written) std::filesystem::rename(transfer.partial, transfer.target, error);
    transfer.answer.failed = !written || error;
}

void CurlHttp::step() {
    if (transfers_.empty()) return;
    int running = 0;
    curl_multi_perform(multi_, &running);

    // Ended transfers are gathered first, because removing a handle would make curl's message
    // about it invalid.
    std::vector<std::shared_ptr<Transfer>> over;
    int waiting = 0;
    while (const CURLMsg* message = curl_multi_info_read(multi_, &waiting)) {
        if (message->msg != CURLMSG_DONE) continue;
        const auto it = std::ranges::find(transfers_, message->easy_handle, &Transfer::easy);
        if (it == transfers_.end()) continue;
        if ((*it)->alive) finish(**it, message->data.result == CURLE_OK);
        over.push_back(*it);
    }
    // Transfers whose scope has ended are dropped in mid-course. The search keeps one that curl
    // has just finished from being listed, and so cleaned up, twice.
    for (const auto& transfer : transfers_)
        if (!transfer->alive && std::ranges::find(over, transfer) == over.end())
            over.push_back(transfer);
    for (const auto& transfer : over) {
        curl_multi_remove_handle(multi_, transfer->easy);
        curl_easy_cleanup(std::exchange(transfer->easy, nullptr));
        std::erase(transfers_, transfer);
    }
    // Callbacks come last, when transfers_ is in order again, so they may begin new requests.
    // `alive` is read right before each call, so one ended by an earlier callback stays silent.
    for (const auto& transfer : over)
        if (std::exchange(transfer->alive, false) && transfer->done)
            transfer->done(transfer->answer);
}

}  // namespace ravoz
