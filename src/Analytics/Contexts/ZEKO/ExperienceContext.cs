/*
 * Collects environment, language and version under the keys of the experience schema. Each With
 * method passes its value to DoAdd and returns the context, so calls chain. Check holds the rules
 * for language and version, while the environment is limited by its own type.
 */
using Analytics.Payloads;

namespace Analytics.Contexts.ZEKO;

/// <summary>The app itself: where it runs, in which language and version.</summary>
public sealed class ExperienceContext : AbstractContext<ExperienceContext>
{
    public sealed record Environment : AbstractStringEnum
    {
        /// <summary>
        /// Private, so code outside can pick one of the values below but cannot make another.
        /// </summary>
        private Environment(string value) : base(value) { }

        public static readonly Environment Local = new("local");
        public static readonly Environment Development = new("development");
        public static readonly Environment Integration = new("integration");
        public static readonly Environment Testing = new("testing");
        public static readonly Environment Staging = new("staging");
        public static readonly Environment Production = new("production");
    }

    protected override string Schema => Constants.SCHEMA_EXPERIENCE;

    public ExperienceContext WithEnvironment(Environment? environment) => DoAdd(Constants.E_ENVIRONMENT, environment);
    public ExperienceContext WithLanguage(string? language) => DoAdd(Constants.E_LANGUAGE, language);
    public ExperienceContext WithVersion(string? version) => DoAdd(Constants.E_VERSION, version);

    protected override void Check()
    {
        // Two small letters: "en" passes, "EN" and "en-US" do not.
        Validator.ValidateString(Constants.E_LANGUAGE, isRequired: false, "^[a-z]{2}$");
        Validator.ValidateString(Constants.E_VERSION, isRequired: false, lengthRange: new IntRange(1, 20));
    }
}
