#include "engine/animation/look_file.h"
#include "engine/app/app.h"
#include "engine/core/fields.h"
#include "engine/core/files.h"
#include "engine/core/hash.h"
#include "engine/core/math.h"
#include "engine/core/text.h"
#include "engine/device/game_services.h"
#include "engine/device/notifications.h"
#include "engine/device/server_config.h"
#include "engine/device/servers.h"
#include "engine/device/stand_ins.h"
#include "engine/net/codec.h"
#include "engine/render/shape_file.h"
#include "engine/scene/frame.h"
#include "engine/scene/scene_reader.h"
#include "engine/sound/sound_bank.h"
#include "engine/store/json.h"
#include "engine/store/preferences_file.h"
#include "engine/store/xml.h"
#include "engine/ui/text_widget.h"
#include "tests/fuzz/fuzz.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

#include <cmath>
#include <fstream>
#include <sstream>

namespace {
ENUM(Kind, Common, Rare = 5, Legend)

struct Item {
    int id = 0;
    Kind kind = Kind::Common;
    std::optional<std::string> name;
    FIELDS(id, kind, name)
};
/// Has a field of every supported type.
struct Record {
    bool isOn = false;
    int count = 0;
    int64_t ticks = 0;
    float share = 0;
    double exact = 0;
    std::string text;
    DateTime date;
    TimeSpan span;
    Vec3 place;
    Color color;
    std::vector<Item> items;
    std::vector<std::shared_ptr<Item>> shared;
    std::vector<float> curve;
    std::vector<Kind> kinds;
    FIELDS(isOn, count, ticks, share, exact, text, date, span, place, color, items, shared, curve, kinds)
};
Record MakeRecord() {
    Record record;
    record.isOn = true;
    record.count = 12;
    record.ticks = 1234567890123;
    record.share = 0.25f;
    record.exact = 1e-9;
    record.text = "A <b> & \"c\"\n";
    record.date = DateTime(2024, 5, 1, 12, 30, 15, DateTime::Kind::Utc);
    record.span = TimeSpan::FromHours(3);
    record.place = {1, 2.5f, -3};
    record.color = Color::Hex(0x12AB00);
    record.items = {{1, Kind::Rare, "one"}, {2, Kind::Legend, {}}};
    record.shared = {std::make_shared<Item>(Item{3, Kind::Common, "three"})};
    record.curve = {1, 2, 4};
    record.kinds = {Kind::Common, Kind::Legend};
    return record;
}

void ExpectNumbers(const Record& record) {
    for (const float number : {record.share, record.place.x, record.place.y, record.place.z, record.color.r, float(std::min(record.exact, 1.0))})
        Expect(std::isfinite(number), "a number isn't finite");
    for (const float number : record.curve) Expect(std::isfinite(number), "a number of the curve isn't finite");
    for (const Item& item : record.items) Expect(IsNamed(item.kind), "the kind is unknown");
    Expect(record.date.Ticks() >= 0 && record.date.Ticks() <= DateTime::MaxTicks, "the date is out of range");
}
}

TEST(Fuzz, Numbers) {
    const std::vector<std::string> samples = {"12",
                                              "-3.5e7",
                                              "9223372036854775807",
                                              "2024-05-01T12:30:15.25Z",
                                              "2024-05-01T12:30:15.25+03:00",
                                              "true",
                                              "#A0B1C2D3",
                                              "1.5,-2,3e5",
                                              "{} of {}",
                                              "nan",
                                              "inf"};
    Fuzz(samples, [](const std::string& text) {
        if (const auto number = ParseFloat(text))
            Expect(std::isfinite(*number) && ParseFloat(ToText(*number)) == *number, "the float changed when it was written");
        if (const auto number = ParseDouble(text))
            Expect(std::isfinite(*number) && ParseDouble(ToText(*number)) == *number, "the double changed when it was written");
        if (const auto number = ParseLong(text)) Expect(ParseLong(ToText(*number)) == *number, "the integer changed when it was written");
        DateTime date, again;
        if (DateTime::ParseIso(text, date))
            Expect(DateTime::ParseIso(date.ToIso(), again) && again == date, "the date changed when it was written: " + date.ToIso());
        Vec3 vector;
        if (ParseValue(vector, text)) Expect(vector.IsFinite(), "the vector isn't finite");
        Color color, same;
        if (ParseValue(color, text))
            Expect(ParseValue(same, FormatValue(color)) && FormatValue(same) == FormatValue(color), "the color changed when it was written");
        Format(text, 1, 2.5f);
    });
}

TEST(Fuzz, Json) {
    const std::vector<std::string> samples = {
        Json::Write(MakeRecord()), Json::Write(MakeRecord(), true), R"({"share": 1e300, "curve": {"from": "x", "to": 1e300}})",
        R"({"count": 5.0, "curve": {"from": 100, "to": 400, "count": 3, "growth": "geometric"}, "place": [1, 2, 3], "items": [{"kind": "Rare"}]})"};
    Fuzz(samples, [](const std::string& text) {
        Record record, same;
        std::string reason;
        Json::Read(text, record);
        ExpectNumbers(record);
        Expect(Json::ReadExternal(Json::Write(record), same, reason), "the written text can't be read: " + reason);
        Expect(Json::Write(same) == Json::Write(record), "the record changed when it was written");
    });
}

TEST(Fuzz, Records) {
    Fuzz({Xml::Write(MakeRecord())}, [](const std::string& text) {
        Record record, same;
        std::string reason;
        Xml::Read(text, record, reason);
        const std::string written = Xml::Write(record);
        Expect(Xml::Read(written, same, reason), "the written text can't be read: " + reason);
        Expect(Xml::Write(same) == written, "the record changed when it was written");
    });
}

TEST(Fuzz, Preferences) {
    using namespace PreferencesFile;
    const Entries entries = {
        {"a key", {true, "12"}}, {"another", {false, "two\nlines"}}, {"empty", {false, ""}}, {"record", {false, Xml::Write(MakeRecord())}}};
    Fuzz({AppendChecksums(Compose(entries)), AppendChecksums(Compose({{"a", {true, "1"}}})), Repeat(20'000, "a n 0\n\n")},
         [](const std::string& text) {
             const Salvaged found = Salvage(text);
             for (const std::string& key : found.doubtful) Expect(found.entries.contains(key), "a doubtful entry is missing");
             Expect(Parse(AppendChecksums(Compose(found.entries))).has_value(), "the salvaged entries can't be saved");
             Parse(text);
         });
}

TEST(Fuzz, Templates) {
    Play play;
    auto samples = AssetsBelow("templates", ".xml", 2000);
    samples.push_back(Repeat(20'000, "<object>", "</object>"));
    samples.push_back("<object>" + Repeat(2000, "<object id=\"a\"/>") + "</object>");
    Fuzz(samples, [](const std::string& text) { SceneReader::ReadTemplateText(text, "damaged.xml"); });
    SceneReader::TakeErrors();
    SceneReader::TakeUnsetReferences();
}

TEST(Fuzz, Looks) {
    auto samples = AssetsBelow("looks", ".json", 2000);
    samples.push_back(R"({"rules": [{"when": "a", "time": 1e300, "set": {".scale": 1e300}}]})");
    samples.push_back(Repeat(50'000, "[", "]"));
    Fuzz(samples, [](const std::string& text) {
        const LookFile& look = LookFile::Put("damaged", text);
        for (const LookFile::State& state : look.states) {
            Expect(std::isfinite(state.length) && state.length >= 0, "the length of a state is invalid");
            for (const LookFile::Track& track : state.tracks)
                for (const float time : {0.0f, 0.5f, state.length}) {
                    const Color value = track.At(time);
                    Expect(std::isfinite(value.r + value.g + value.b + value.a), "the value of a track isn't finite");
                }
        }
        for (const LookFile::Rule& rule : look.rules)
            Expect(std::isfinite(rule.blendIn + rule.blendOut + rule.pulse) && std::min({rule.blendIn, rule.blendOut, rule.pulse}) >= 0,
                   "the duration of a rule is invalid");
    });
}

TEST(Fuzz, Shapes) {
    auto samples = AssetsBelow("shapes", ".txt", 1500);
    samples.push_back("box 0 0 0 1e30 1 1 red\ncapsule 0 0 0 1e-30 1 1 red\nsphere nan 0 0 1 1 1 red");
    samples.push_back(Repeat(3000, "like chest\n"));
    Fuzz(samples, [](const std::string& text) {
        MeshData mesh;
        for (const Shape& shape : ShapeFile::Parse("damaged", text).Shapes()) BuildShape(shape, {0.5f, 2}, mesh);
        for (const MeshVertex& vertex : mesh.vertices) Expect(vertex.position.IsFinite() && vertex.normal.IsFinite(), "a vertex isn't finite");
    });
}

TEST(Fuzz, Sounds) {
    const std::vector<std::string> samples = {
        R"({"bodies": {"tin": [[1, 0, 0.1], [2.7, -6, 0.05]]}, "instruments": {"pluck": {"layers": [{"vol": 0.05}]}},
        "sounds": {"event:/SFX/a": {"far": 20, "layers": [{"wave": "noise", "vol": [1, 0.01, 0], "lp": [3000, 0.02, 500], "drive": 3}]},
        "event:/SFX/b": {"like": "SFX/a", "up": 3, "room": [0.02, -20], "climb": [0, 2]}}, "rooms": {"Ambience/Cave": [2, 0.5]}})",
        R"({"bodies": {"tin": [[1, 0, 0.1], [2.7, -6, 0.05]]}, "instruments": {}, "rooms": {},
        "sounds": {"event:/SFX/c": [{"takes": 2, "layers": [{"wave": "click", "body": ["tin", 900], "rep": [2, 0.01, 1, -3, 0.2]}]},
        {"loop": 0.02, "layers": [{"wave": "saw", "pitch": [110, 0.01, 220], "fm": [2, 1], "lfo": [4, 2, 1], "hp": 50}]}]}})",
        R"({"sounds": {"event:/SFX/d": {"loop": 1e9, "layers": [{}]}, "event:/SFX/e": {"takes": 2000000000, "layers": [{}]}}})"};
    Fuzz(
        samples,
        [](const std::string& text) {
            const Recipes recipes(text);
            for (const auto& [path, parts] : recipes.All())
                for (const Recipe& part : parts) {
                    Expect(part.takes > 0 && part.takes < 100, "the number of takes is invalid");
                    if (!part.score) Synth::Render(part, 1);
                }
        },
        100, 10);
}

TEST(Fuzz, Music) {
    const std::string sample = R"({"bodies": {}, "instruments": {}, "rooms": {}, "sounds": {"event:/Music/a": {"loop": 1, "score": {"bpm": 1000,
        "grid": [4, 2], "key": "D", "scale": [0, 2, 3, 5, 7, 8, 10], "chords": "1 4", "groove": [0, -3], "tracks": [
        {"ins": "block", "form": "ab", "a": "1--3 5...", "b": "x.o. X...", "oct": 2, "pan": 0.3, "stack": "135", "strum": 0.01}]}}}})",
                      never = R"({"sounds": {"event:/Music/a": {"score": {"grid": [0, 0], "scale": [], "tracks": []}}}})";
    Fuzz(
        {sample, never},
        [](const std::string& text) {
            const Recipes recipes(text);
            for (const auto& [path, parts] : recipes.All())
                for (const Recipe& part : parts)
                    if (part.score && float(part.score->CountSteps()) * part.score->StepSeconds() < 5) Synth::RenderScore(part);
        },
        300, 10);
}

TEST(Fuzz, CachedSounds) {
    Fuzz({SoundCache::Pack({{1, {1, 2, 3, 4}, false}, {2, {5, 6, 7, 8, 9, 10}, true}}), SoundCache::Pack({})}, [](const std::string& text) {
        if (const auto takes = SoundCache::Unpack(text)) Expect(SoundCache::Pack(*takes) == text, "the takes changed when they were written");
        const std::string rest = text.substr(std::min<size_t>(text.size(), 8));
        const uint64_t sum = Hash(rest); // a valid checksum, so that the rest is read
        SoundCache::Unpack(std::string(reinterpret_cast<const char*>(&sum), sizeof sum) + rest);
    });
}

TEST(Fuzz, Texts) {
    struct : Text {
        using Text::Measure;
    } text;
    Fuzz({"<color=#FF0000>12</color> / 30 <icon=check> <size=30>Kräfte</size>", "<b>Ώ straße</b> <link=https://a.example>here</link>\n6 s 1234567",
          "<b>" + Repeat(20'000, "ß")},
         [&](const std::string& markup) {
             text.SetText(markup);
             for (const float width : {0.0f, 300.0f}) {
                 const Vec2 size = text.Measure(width);
                 Expect(std::isfinite(size.x) && std::isfinite(size.y), "the size of the text isn't finite");
             }
         });
}

TEST(Fuzz, Encodings) {
    const std::string key(32, 'k'), vector(16, 'v'), text = "Übergröße 😀 " + std::string(300, 'a');
    const std::vector<std::string> samples = {Codec::Deflate(Codec::ToUtf16(text)), *Codec::Encrypt(text, key, vector), Codec::ToUtf16(text), text,
                                              Codec::ToHex(text)};
    Fuzz(samples, [&](const std::string& bytes) {
        if (const auto whole = Codec::Inflate(bytes, 1 << 20)) Expect(whole->size() <= 1 << 20, "the inflated data exceeds its limit");
        Codec::Decrypt(bytes, key, vector);
        const std::string units = Codec::ToUtf16(bytes);
        Expect(Codec::ToUtf16(Codec::FromUtf16(units)) == units, "the text changed when it was converted");
        Codec::FromUtf16(bytes);
        if (const auto plain = Codec::FromHex(bytes)) Expect(Codec::ToHex(*plain) == bytes, "the digits changed when they were converted");
    });
}

TEST(Fuzz, Requests) {
    Fuzz({"GET /admin/project/getconfig/15/286/GameConstants.json HTTP/1.1\r\nHost: 127.0.0.1:5580\r\nContent-Type: text\r\n\r\n",
          "GET /time HTTP/1.1\r\n\r\n", "GET /../../etc/passwd HTTP/1.1\r\n\r\n"},
         [](const std::string& head) {
             const std::string answer = Servers::RespondTo(head);
             Expect(answer.starts_with("HTTP/1.1 ") && answer.find("root:") == std::string::npos, "the answer is invalid");
         });
}

TEST(Fuzz, Arguments) {
    Fuzz({"garage_v6 --size 1280x720 --do wait;shot --frames 100 --offscreen", "--notch 90,90 --shot a.png --headless 1_4"},
         [](const std::string& line) {
             std::vector<std::string> words = {"autovore"};
             std::istringstream rest(line);
             for (std::string word; rest >> word;) words.push_back(word);
             std::vector<char*> arguments;
             for (std::string& word : words) arguments.push_back(word.data());
             App::Options options;
             if (App::ReadArguments(int(arguments.size()), arguments.data(), options))
                 Expect(options.width > 0 && options.height > 0 && options.notch[0] >= 0 && options.notch[1] >= 0,
                        "the window's size or notch is invalid");
         });
}

/// Files of notifications, achievements, cloud saves and service keys.
TEST(Fuzz, ServiceFiles) {
    Notifications::Notification line{1, "energy", "Energy", "It is full", DateTime(2099, 5, 1, 12), true};
    const std::vector<std::string> samples = {
        Format(R"({"lastId": 7, "waiting": [{}, {}]})", Json::Write(line), Json::Write(line)),
        R"({"steps": [{"id": "eater", "value": 5}], "scores": [{"id": "stars", "value": 100}]})",
        R"({"description": "Saved game", "played": 3600.5, "modified": 638500000000000000, "version": 3, "bytes": 5})"
        "\nbytesPNG",
        Json::Write(ServerConfig::Get()), R"({"lastId": 2147483647})"};
    const auto put = [](const std::filesystem::path& file, const std::string& text) { std::ofstream(file, std::ios::binary) << text; };
    std::filesystem::create_directories(Files::Data() / "saved_games");
    Notifications::AddChannel("energy", "", "", 0);
    Fuzz(samples, [&](const std::string& text) {
        put(Files::Data() / "notifications.json", text);
        put(Files::Data() / "achievements.json", text);
        put(Files::Data() / "saved_games" / "game", text);
        put(Files::Config() / "services.json", text);
        RestartStandIns();
        ServerConfig::Forget();
        ServerConfig::Get();
        for (const auto& each : Notifications::Scheduled()) Expect(each.time > DateTime::UtcNow(), "an expired notification is still scheduled");
        Expect(Notifications::Schedule(line) > 0, "a notification has no valid id");
        GameServices::BestScore("stars");
        GameServices::SignIn([](bool) {});
        GameServices::Open("game", [](const GameServices::SavedGameHandle& game) {
            if (game) GameServices::Read(game, [](const std::optional<std::string>&) {});
        });
        for (int i = 0; i < 4; ++i) Frame::Advance(1.0f / 60); // callbacks come in later frames
    });
    ServerConfig::Forget();
}
