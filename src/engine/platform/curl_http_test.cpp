/*
 * Checks CurlHttp through a real engine against a small local server, whose paths stand for a good
 * answer, a missing page, a broken one and one that never comes. Each path is asked for once in
 * memory and once as a download, and the engine is stepped by hand until the callback has stored
 * an answer or the time is up. A last case ends the scope while a request is under way.
 */
#include "engine/platform/curl_http.h"
#include "engine/engine.h"
#include "support/http_server.h"
#include "support/temporary_folder.h"

#include <doctest/doctest.h>

#include <chrono>
#include <optional>
#include <thread>

using namespace ravoz;

namespace {

// Members go in reverse order: the scope ends before its engine, and the folder is removed last.
struct World {
    test::TemporaryFolder folder;
    Engine engine{{.resources = folder.path(),
                   .documents = folder.path(),
                   .http = std::make_unique<CurlHttp>()}};
    Scope scope{engine};
    std::optional<HttpAnswer> answer;

    std::function<void(const HttpAnswer&)> keep() {
        return [this](const HttpAnswer& a) { answer = a; };
    }
    // Nothing moves unless the engine is stepped, so this loop drives the transfers. It returns
    // quietly when time runs out; the caller has to look at `answer`.
    void wait(std::chrono::milliseconds atMost = 5s) {
        const auto end = std::chrono::steady_clock::now() + atMost;
        while (!answer && std::chrono::steady_clock::now() < end) {
            engine.step();
            std::this_thread::sleep_for(1ms);
        }
    }
};

}  // namespace

TEST_CASE("requests over HTTP") {
    test::HttpServer server([](const std::string& path) -> test::HttpServer::Reply {
        if (path == "/good") return {200, "hello"};
        if (path == "/broken") return {200, "hel", 5};
        if (path == "/silent") return {.silent = true};
        return {404, "not here"};
    });
    World world;
    const auto target = world.folder.path() / "files" / "picture.png";

    struct Case {
        const char* path;
        bool failed;
        int status;
        const char* body;
    };
    // A broken answer keeps its status and the three letters that came, though it failed. The
    // silent one runs into the 300 ms limit and so has status 0.
    for (const Case& c : {Case{"/good", false, 200, "hello"}, Case{"/none", false, 404, "not here"},
                          Case{"/broken", true, 200, "hel"}, Case{"/silent", true, 0, ""}}) {
        CAPTURE(c.path);
        world.answer.reset();
        world.engine.http().get(world.scope, server.url(c.path), world.keep(), 300ms);
        world.wait();
        REQUIRE(world.answer);
        CHECK(world.answer->failed == c.failed);
        CHECK(world.answer->status == c.status);
        CHECK(world.answer->body == c.body);

        world.answer.reset();
        world.engine.http().download(world.scope, server.url(c.path), target, world.keep(), 300ms);
        world.wait();
        REQUIRE(world.answer);
        const bool arrived = std::string(c.path) == "/good";
        CHECK(std::filesystem::exists(target) == arrived);
        std::filesystem::remove(target);
        // With the target removed the folder must be empty, which shows that no ".part" file was
        // left behind.
        CHECK(std::filesystem::is_empty(target.parent_path()));
    }

    SUBCASE("the answer does not come once its scope has ended") {
        world.answer.reset();
        world.engine.http().get(world.scope, server.url("/good"), world.keep());
        // One step sets the request going, so that the scope ends in the middle of it.
        world.engine.step();
        world.scope.end();
        world.wait(100ms);
        CHECK_FALSE(world.answer);
    }
}
