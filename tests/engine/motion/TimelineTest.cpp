#include "engine/core/Describe.h"
#include "engine/graph/Graph.h"
#include "engine/motion/TimelinePlayer.h"
#include "engine/picture/ParticleEffect.h"
#include "engine/sound/AudioSource.h"
#include "Noter.h"
#include <fmt/format.h>
#include <gtest/gtest.h>

namespace engine {

// Clips as game code would write them.

class Contact : public TimelineClip {
    class Behaviour : public ClipBehaviour {
        void OnFrame(const ClipFrame& frame) override
        {
            if (frame.m_previousTime == 0 && frame.m_time > 0) Note("contact");
        }
    };
    std::unique_ptr<ClipBehaviour> CreatePlayable(const ClipContext&) override { return std::make_unique<Behaviour>(); }
    static const bool g_described;
};
const bool Contact::g_described = Describe<Contact>("Contact");

class NotedBehaviour : public ClipBehaviour {
public:
    explicit NotedBehaviour(std::string name) : m_name(std::move(name)) {}
    std::string m_name;
    float m_value = 0;

private:
    void OnStart() override { Note(m_name + ".start"); }
    void OnBehaviourPlay() override { Note(m_name + ".play"); }
    void OnBehaviourPause() override { Note(m_name + ".pause"); }
    void OnStop() override { Note(m_name + ".stop"); }
    static const bool g_described;
};
const bool NotedBehaviour::g_described = Describe<NotedBehaviour>("NotedBehaviour").Set<&NotedBehaviour::m_value>("value");

class Noted : public TimelineClip {
    std::unique_ptr<ClipBehaviour> CreatePlayable(const ClipContext&) override { return std::make_unique<NotedBehaviour>(m_name); }
    std::string m_name;
    static const bool g_described;
};
const bool Noted::g_described = Describe<Noted>("Noted").Set<&Noted::m_name>("name");

class NotedTrack : public TimelineTrack {
    class Mixer : public TrackMixer {
        void OnFrame(std::span<const Input> inputs) override
        {
            for (const Input& input : inputs) Note(fmt::format("{:.2g}", input.m_weight));
            Note(fmt::format("value={:.2g}", static_cast<NotedBehaviour&>(inputs[1].m_behaviour).m_value));
        }
    };
    std::unique_ptr<TrackMixer> CreateTrackMixer(const ClipContext&) override { return std::make_unique<Mixer>(); }
    static const bool g_described;
};
const bool NotedTrack::g_described = Describe<NotedTrack>("NotedTrack");

// Runs another player in step with itself.
class RunPlayer : public TimelineClip {
    class Behaviour : public ClipBehaviour {
    public:
        explicit Behaviour(Ref<TimelinePlayer> player) : m_target(player) {}

    private:
        void OnStart() override { m_target->Owner().SetActive(false); }
        void OnBehaviourPlay() override { m_target->Owner().SetActive(true); }
        void OnFrame(const ClipFrame& frame) override
        {
            m_target->SetTime(frame.m_time);
            m_target->Evaluate();
        }
        void OnBehaviourPause() override { m_target->Owner().SetActive(false); }
        Ref<TimelinePlayer> m_target;
    };
    std::unique_ptr<ClipBehaviour> CreatePlayable(const ClipContext& context) override
    {
        return std::make_unique<Behaviour>(context.m_player.Resolve<TimelinePlayer>(m_player));
    }
    std::string m_player;
    static const bool g_described;
};
const bool RunPlayer::g_described = Describe<RunPlayer>("RunPlayer").Set<&RunPlayer::m_player>("player");

class Leave : public TimelineClip {
    class Behaviour : public ClipBehaviour {
    public:
        Behaviour(SceneObject& owner, bool isAtEnd) : m_owner(owner), m_isAtEnd(isAtEnd) {}

    private:
        void OnFrame(const ClipFrame&) override
        {
            if (!m_isAtEnd) m_owner.SetActive(false);
        }
        void OnBehaviourPause() override
        {
            Note("left");
            m_owner.SetActive(false);
        }
        SceneObject& m_owner;
        bool m_isAtEnd;
    };
    std::unique_ptr<ClipBehaviour> CreatePlayable(const ClipContext& context) override
    {
        return std::make_unique<Behaviour>(context.m_player.Owner(), m_isAtEnd);
    }
    bool m_isAtEnd = false;
    static const bool g_described;
};
const bool Leave::g_described = Describe<Leave>("Leave").Set<&Leave::m_isAtEnd>("at_end");

class TimelineTest : public testing::Test {
protected:
    TimelinePlayer& Add(std::string_view timeline, SceneObject* parent = nullptr, std::string name = "Player")
    {
        SceneObject& object = m_world.Create(std::move(name), parent);
        object.Add<Noter>();
        TimelinePlayer& player = object.Add<TimelinePlayer>();
        player.SetTimeline(Assets::Load<Timeline>(timeline));
        return player;
    }
    World m_world{MotionContent()};
};

TEST_F(TimelineTest, PlaysToItsEndAndAnew)
{
    TimelinePlayer& player = Add("attack");
    SceneObject& car = m_world.Create("Car", &player.Owner());
    SceneObject& flash = m_world.Create("Flash", &player.Owner());
    for (int i = 0; i < 2; ++i) {
        player.Play();
        EXPECT_FALSE(flash.IsActive());
        m_world.Step(0.3);
        EXPECT_EQ(player.Time(), 0) << "its first frame shows the start";
        m_world.Step(0.41);
        EXPECT_TRUE(flash.IsActive());
        EXPECT_EQ(TakeNotes(), "");
        m_world.Step(0.3);
        EXPECT_EQ(TakeNotes(), "contact hit") << "a clip between two frames is not lost";
        EXPECT_FALSE(flash.IsActive());
        m_world.Step(0.5);
        EXPECT_FLOAT_EQ(car.GetTransform().LocalPosition().y, 10);
        EXPECT_TRUE(player.IsPlaying());
        m_world.Step(0.1);
        EXPECT_FALSE(player.IsPlaying());
    }
    player.Play();
    m_world.Step(0);
    m_world.Step(0.6);
    player.Play(); // again in the middle
    m_world.Step(0);
    m_world.Step(0.6);
    EXPECT_EQ(TakeNotes(), "contact hit contact hit");
}

TEST_F(TimelineTest, MixersGetAllWeightsAndClipsHoldWhatTheyShow)
{
    TimelinePlayer& player = Add("blend");
    EXPECT_EQ(player.Duration(), 2.5);
    const std::pair<double, const char*> moments[] = {
        {0.25, "a.start b.start c.start a.play 1 0 0 value=0"},
        {0.75, "b.play 0.5 0.5 0 value=2.5"},
        {1.25, "a.pause 0 1 0 value=7.5"},
        {1.75, "b.pause c.play 0 0 1 value=10"},
        {9, "0 0 1 value=10"},
    };
    for (const auto& [time, notes] : moments) {
        player.SetTime(time);
        player.Evaluate();
        EXPECT_EQ(TakeNotes(), notes) << "at " << time;
    }
    player.Owner().SetActive(false);
    EXPECT_EQ(TakeNotes(), "c.pause a.stop b.stop c.stop");
}

TEST_F(TimelineTest, AnEndlessClipLastsUpToTheNextOne)
{
    TimelinePlayer& player = Add("endless");
    player.Play();
    for (const char* notes : {"a.start b.start a.play 1 0 value=0", "1 0 value=0", "a.pause b.play 0 1 value=0", "0 1 value=0"}) {
        m_world.Step(0.6);
        EXPECT_EQ(TakeNotes(), notes) << "at " << player.Time();
    }
}

TEST_F(TimelineTest, AClipRunsAnotherPlayerWhoseContactComesEachTime)
{
    TimelinePlayer& player = Add("sub");
    Add("contact", &player.Owner(), "Target");
    for (int i = 0; i < 3; ++i) { // a pooled effect
        player.Owner().SetActive(true);
        player.Play();
        m_world.Step(0.1);
        EXPECT_EQ(TakeNotes(), "") << "not in the frame at 0";
        m_world.Step(0.1);
        EXPECT_EQ(TakeNotes(), "contact");
        m_world.Step(0.1);
        player.Owner().SetActive(false);
        EXPECT_EQ(TakeNotes(), "");
        EXPECT_FALSE(player.IsPlaying());
    }
}

TEST_F(TimelineTest, AClipMayDeactivateItsOwnPlayer)
{
    TimelinePlayer& player = Add("leave");
    player.Play();
    m_world.Step(0);
    EXPECT_EQ(TakeNotes(), "kept.start never.start kept.play");
    m_world.Step(0.6);
    EXPECT_EQ(TakeNotes(), "kept.pause left kept.stop never.stop");
    m_world.Step(0.1);
    EXPECT_FALSE(player.IsPlaying());

    TimelinePlayer& other = Add("leave_at_end");
    other.Play();
    m_world.Step(0);
    other.Play(); // ends the first playback, and with it the player is switched off
    EXPECT_EQ(TakeNotes(), "left");
    EXPECT_FALSE(other.IsPlaying());
    EXPECT_EQ(m_world.Errors(), 0);
}

TEST_F(TimelineTest, EventsGoToOneGraphOrToAll)
{
    SceneObject& doors = m_world.Instantiate("Doors");
    const auto states = [&] {
        return doors.Find("Door")->Get<Graph>()->ActiveStateName() + doors.Find("Other")->Get<Graph>()->ActiveStateName();
    };
    doors.Get<TimelinePlayer>()->Play();
    m_world.Step(0);
    EXPECT_EQ(states(), "IdleIdle");
    m_world.Step(0.5);
    EXPECT_EQ(states(), "OpenIdle");
    m_world.Step(0.5);
    EXPECT_EQ(states(), "ClosedClosed");
}

TEST_F(TimelineTest, ParticlesAndSoundsLastAsLongAsTheirClip)
{
    TimelinePlayer& player = Add("sparks");
    ParticleEffect& sparks = m_world.Create("Sparks", &player.Owner()).Add<ParticleEffect>();
    sparks.Stop();
    AudioSource& sound = player.Owner().Add<AudioSource>();
    sound.SetClip(Assets::Load<AudioClip>("coin"));
    player.Play();
    for (const bool isOn : {false, true, false, false}) {
        m_world.Step(0.3);
        EXPECT_EQ(sparks.IsEmitting(), isOn) << "at " << player.Time();
        EXPECT_EQ(sound.IsPlaying(), isOn) << "at " << player.Time();
    }
}

TEST_F(TimelineTest, WithoutATimelineNothingPlays)
{
    TimelinePlayer& player = m_world.Create("Empty").Add<TimelinePlayer>();
    player.Play();
    player.Evaluate();
    EXPECT_FALSE(player.IsPlaying());
    EXPECT_EQ(player.Duration(), 0);
}

}
