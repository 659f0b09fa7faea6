#include "app/bundles/BundlePackage.h"
#include "engine/core/Asset.h"
#include "engine/core/World.h"
#include "engine/storage/Files.h"
#include "engine/storage/PlayerFolder.h"
#include "foundation/codecs/hmac.h"
#include <gtest/gtest.h>

static const std::string URL = "http://localhost/bundles/catalog.json";
static const std::string PATH = "pictures/LoadingScreens/LoadingScreen_01.svg", DRAWING = "<svg></svg>";

static std::string Catalogue(const std::string& path, const std::string& digest = ZT::hmac::Digest(DRAWING), size_t size = DRAWING.size())
{
    return fmt::format(R"({{"bundles": [{{"keys": ["Docks"], "files": [{{"path": "{}", "digest": "{}", "size": {}}}]}}]}})", path, digest,
                       size);
}

static std::string Found() { return engine::Assets::FindFile("pictures/", "LoadingScreens/LoadingScreen_01", {".svg"}); }

TEST(Bundles, OnlyWholePicturesComeBeforeTheGamesOwn)
{
    engine::World world({.content = "content"});
    const std::string own = Found();
    BundlePackage package;
    package.Initialise(URL);
    package.UseCatalogue(Catalogue(PATH));
    EXPECT_TRUE(package.GetMissing({"Uptown"}).empty());
    const auto missing = package.GetMissing({"Docks", "Uptown"});
    ASSERT_EQ(missing.size(), 1);
    EXPECT_THROW(package.Keep(missing[0], DRAWING.substr(1)), std::runtime_error);
    EXPECT_THROW(package.Keep(missing[0], "<svg></gvs>"), std::runtime_error);
    EXPECT_EQ(Found(), own);

    package.Keep(missing[0], DRAWING);
    EXPECT_TRUE(package.GetMissing({"Docks"}).empty());
    const std::string added = Found();
    EXPECT_EQ(engine::ReadFile(added), DRAWING);

    engine::WriteFile(added, DRAWING.substr(0, 5)); // as a bad disk leaves it
    BundlePackage next;
    next.Initialise(URL);
    EXPECT_EQ(next.GetMissing({"Docks"}).size(), 1);
    EXPECT_EQ(Found(), own);

    next.Keep(missing[0], DRAWING);
    next.UseCatalogue(R"({"bundles": []})"); // the season is over
    EXPECT_EQ(Found(), own);
    EXPECT_FALSE(engine::FileExists(added));
}

TEST(Bundles, NoCatalogueReachesOutOfItsFolderOrBringsCode)
{
    engine::World world;
    BundlePackage package;
    package.Initialise(URL);
    package.UseCatalogue(Catalogue(PATH));
    const std::string hash = package.CatalogueHash();
    for (const std::string& catalogue :
         {Catalogue("../account.txt"), Catalogue("pictures/../../account.svg"), Catalogue("/pictures/a.svg"), Catalogue("pictures//a.svg"),
          Catalogue("graphs/Flow/Primary.xml"), Catalogue("Params/hero.txt"), Catalogue("pictures/a.so"), Catalogue(PATH, "../../x"),
          Catalogue(PATH, ZT::hmac::Digest(""), 1 << 30), std::string("{"), std::string("[]"), std::string()}) {
        EXPECT_ANY_THROW(package.UseCatalogue(catalogue)) << catalogue;
        EXPECT_EQ(package.CatalogueHash(), hash);
    }
}
