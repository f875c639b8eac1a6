/*
 * Runs a client whose remote root is a local HTTP server, so that update tests can play both
 * sides. Publish() writes a package into the folder the server hands out and returns its record,
 * and List() turns such records into the text of a package list. Cache() and PutInCache() reach
 * the client's local root, and Asked() shows what was fetched.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/assets/asset.h"
#include "io/files/cfiles.h"
#include "resources/assets/asset_util.h"
#include "resources/expectations.h"
#include "resources/hotupdate/pending_plan.h"
#include "resources/zip/zip_archive.h"
#include "servers/http_server.h"
#include "support/resources/asset_world.h"

namespace AssetMgr::HotUpdate {

using Lines = std::vector<std::string>;
using Support::FileTree;
using Reply = Support::HttpServer::Reply;

// A started client, and a server that publishes the folder "www".
struct UpdateWorld : testing::Test {
  void SetUp() override {
    world.Install({{"ui/a.txt", "A"}});
    world.Start();
    server.ServeFolder("/", world.Folder + "/www");
    AssetConfig::SetRemoteRootPath(server.Url());
  }

  AssetData Publish(const std::string& name, const FileTree& entries, int32_t level = 0) {
    const std::string file = world.Folder + "/www/" + name;
    IO::CFiles::CreateFile(file);
    IO::ZipWriter zip(file, level);
    for (const auto& [entry, content] : entries) zip.Add(entry, content);
    zip.Finish();
    // Length and digest are taken from the file on disk, so Finish() has to come first.
    return {name, IO::CFiles::FileLength(file), AssetUtil::GetMD5FromFile(file), 0};
  }
  std::string Published(const std::string& name) const { return Support::ReadTree(world.Folder + "/www").at(name); }
  static std::string List(const std::vector<AssetData>& packages) { return PendingPlan::WritePackageList(packages); }

  static FileTree Cache() { return Support::ReadTree(AssetConfig::localRootPath()); }
  static void PutInCache(const FileTree& files) { Support::WriteTree(AssetConfig::localRootPath(), files); }
  // "path range" of each request so far.
  Lines Asked() const {
    Lines asked;
    // The blank is added even where the range is empty.
    for (const auto& request : server.Requests()) asked.push_back(request.path + " " + request.Header("Range"));
    return asked;
  }

  // Members are destroyed in reverse order, so the world goes while the server still exists.
  Support::HttpServer server;
  Support::AssetWorld world;
};

}  // namespace AssetMgr::HotUpdate
